// Beasts as skeletons: parts that turn around their joints, breathe, pounce and stagger.
#include "beast_figure.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "sheet.h"

namespace {

using Json = nlohmann::ordered_json;

// Pixels for one of a beast's units, as for people: beside them it has its size. None is wider than half a
// stage.
constexpr double LARGEST = 2.2, WIDEST = 500;
// How high the stage wants heads.
constexpr double HEAD = 574;

// Turns a beast's parts into a skeleton with pictures, skins and animations, saved as a sheet of
// frames and a JSON file. The constructor measures the whole beast and picks the scale. save()
// then runs bones(), draw() for the shade and for each part, and movements(), which fill the
// shared json, while draw() also collects the frames. Positions are counted in the beast's units
// from its feet and multiplied by size on their way into json. An object is good for one save(),
// since that moves the frames out.
class BeastFigure {
public:
    BeastFigure(const Beast& beast, std::string name)
        : beast(beast),
          name(std::move(name)),
          whole(extentOf([&](Brush& b) { drawBeast(b, beast); })),
          size(std::min(LARGEST, WIDEST / (whole.right - whole.left))) {}

    // The slots follow the order of these draw() calls: the shade comes first and lies behind,
    // then the parts from back to front.
    void save(const std::filesystem::path& folder) {
        bones();
        draw("shade", "root", {0, 0}, [](Brush& b) {
            b.oval(0, 0, 90, 9);
            b.fillRound(0, 0, 90, rgb(0, 0.45), rgb(0, 0));
        });
        // Slots and attachments are named after the bone, so a second part on the same bone would
        // overwrite the first one's attachment in the default skin.
        for (const BeastPart& part : beast.parts)
            draw(part.bone, part.bone, jointOf(part.bone), [&](Brush& b) { drawBeastPart(b, part); });
        // These skins exist by name but hold nothing; the attachments are all in "default".
        for (const char* skin : {"skin_zhengchang", "skin_baoyi"}) json["skins"][skin] = Json::object();
        movements();
        // A name may contain folders: "a/wolf" gives the folder a/wolf, but only "wolf" goes into
        // the names of the files in it.
        const auto place = folder / name;
        const std::string file = std::filesystem::path(name).filename().string();
        saveSheet(std::move(frames), place / (file + "0"));
        saveText(json.dump() + "\n", place / (file + ".json"));
    }

private:
    struct Joint {
        double x, y;
    };
    // From the feet, up and to the right.
    Joint jointOf(const std::string& bone) const {
        // The page has its feet at (120, 275) and counts y downwards, so a joint at (150, 200)
        // becomes (30, 75). A bone without a part still gets a place, which lets the movements
        // name it for any beast.
        const BeastPart* const part = partOf(beast, bone);
        return part ? Joint{part->x - 120, 275 - part->y} : Joint{0, 100};
    }

    // Parents are pushed before their children, and a child's place is relative to its parent. An
    // empty parent marks the root.
    void bones() {
        json["size"] = {240 * size, 330 * size};
        const auto bone = [&](const std::string& called, const char* parent, Joint at) {
            Json bone = {{"name", called}, {"x", at.x * size}, {"y", at.y * size}};
            if (*parent) bone["parent"] = parent;
            json["bones"].push_back(bone);
        };
        // It stands in the middle, whatever reaches out of it.
        bone("root", "", {-(whole.left + whole.right) / 2, 0});
        // The hips hang from the root and not from the body, so they stay still when breathe()
        // moves the body. The body bone sits at the feet, which lets the joints of head, hair and
        // limbs be used unchanged below it.
        bone("hips", "root", jointOf("hips"));
        bone("body", "root", {0, 0});
        for (const char* part : {"head", "hair", "far", "near"}) bone(part, "body", jointOf(part));
        for (const char* side : {"far", "near"}) {
            const Joint upper = jointOf(side), lower = jointOf(side + std::string("hand"));
            // Both joints are counted from the feet, but the hand hangs from its limb, so the
            // limb's place is taken off: (-20, 120) and (-35, 80) give (-15, -40).
            bone(side + std::string("hand"), side, {lower.x - upper.x, lower.y - upper.y});
        }
        // Where the stage looks for its head: it lifts those a little that carry theirs low, and no more than
        // a little.
        const double face = 275 - (beast.face.top + beast.face.bottom) / 2;
        // The height is divided by size because bone() multiplies by it again. With size 2 and a
        // face 200 units up, the face is at 400 pixels, 120 * 0.35 = 42 is taken off and the bone
        // lies at 532. From 520 pixels upwards nothing is taken off.
        bone("zhxd", "root",
             {(beast.face.left + beast.face.right) / 2 - 120,
              (HEAD - std::clamp((520 - face * size) * 0.35, 0.0, 50.0)) / size});
        bone("hit", "root", {0, 110});
    }

    // The picture's place is stored relative to the joint it turns around. The sign of part.y
    // changes because the brush counts downwards and the bones upwards.
    void draw(const std::string& slot, const std::string& bone, Joint joint,
              const std::function<void(Brush&)>& paint) {
        json["slots"].push_back({{"name", slot}, {"bone", bone}, {"attachment", slot}});
        FittedPart part = drawFitted(slot + ".png", size, paint);
        json["skins"]["default"][slot][slot] = {{"frame", part.drawn.piece.name},
                                                {"x", part.x - joint.x * size},
                                                {"y", -part.y - joint.y * size}};
        // This comes last because it empties part.drawn, whose name the attachment needs.
        frames.push_back(std::move(part.drawn));
    }

    // Turns in degrees, clockwise, at shares of the movement; it is back at rest when it ends.
    static Json turns(double duration, std::initializer_list<std::pair<double, double>> keys) {
        // A key is time, value and easing. turns(3.2, {{0.5, 0.9}}) gives [0, 0, "sine"], [1.6,
        // 0.9, "sine"], [3.2, 0]. The keys aren't sorted here, so callers list them by rising
        // share.
        Json all = {{0, 0, "sine"}};
        for (const auto& [at, turn] : keys) all.push_back({duration * at, turn, "sine"});
        all.push_back({duration, 0});
        return all;
    }
    // Like turns(), but with a share, x and y in each key. The distances aren't multiplied by
    // size, unlike the places of the bones.
    static Json ways(double duration, std::initializer_list<std::array<double, 3>> keys) {
        Json all = {{0, 0, 0, "sine"}};
        for (const auto& [at, x, y] : keys) all.push_back({duration * at, x, y, "sine"});
        all.push_back({duration, 0, 0});
        return all;
    }

    // The strength of the breath is life; duration only stretches it. The body's move carries
    // head, hair and limbs along, and their own small turns are added to it.
    static Json breathe(double duration, double life) {
        Json a = {{"duration", duration}};
        a["bones"]["body"]["move"] = ways(duration, {{0.5, 0, -2.4 * life}});
        a["bones"]["head"]["rotate"] = turns(duration, {{0.3, 1.8 * life}, {0.75, -1.6 * life}});
        a["bones"]["hair"]["rotate"] = turns(duration, {{0.25, 3 * life}, {0.75, -3 * life}});
        a["bones"]["near"]["rotate"] = turns(duration, {{0.5, 0.9 * life}});
        a["bones"]["far"]["rotate"] = turns(duration, {{0.5, -0.9 * life}});
        return a;
    }

    // It rears up and comes down on whoever stands on its left.
    Json pounce(double duration, double force) const {
        // The shares are the same throughout: reared up at 0.3, the blow at 0.45, still leaning in
        // at 0.65, then back to rest. For a duration of 0.7 the blow falls at 0.315.
        Json a = {{"duration", duration}};
        a["bones"]["root"]["rotate"] = turns(duration, {{0.3, 6 * force}, {0.45, -4 * force}, {0.65, -3}});
        a["bones"]["root"]["move"] = ways(duration, {{0.3, 16, 6}, {0.45, -40 * force, 0}, {0.65, -34, 0}});
        a["bones"]["head"]["rotate"] = turns(duration, {{0.3, 9 * force}, {0.45, -15 * force}, {0.65, -10}});
        a["bones"]["hair"]["rotate"] = turns(duration, {{0.3, -9}, {0.5, 12}});
        a["bones"]["near"]["rotate"] =
            turns(duration, {{0.3, beast.lifts * force}, {0.45, beast.strikes}, {0.65, beast.strikes * 0.8}});
        // The hand's turn adds to that of its limb, so at the blow it has turned by 1.4 times
        // strikes in all.
        a["bones"]["nearhand"]["rotate"] =
            turns(duration, {{0.3, beast.lifts * 0.4}, {0.45, beast.strikes * 0.4}});
        a["bones"]["far"]["rotate"] = turns(duration, {{0.3, -8}, {0.45, 12}});
        // The event must keep the share of the strike above, or the hit would be told before or
        // after it is seen. As the number stands first, the JSON library makes a list of pairs and
        // no object.
        a["events"] = {{duration * 0.45, "hit"}};
        return a;
    }

    // The peaks come one after another, root at 0.3, head at 0.35, tail and limbs at 0.4, so the
    // blow seems to run through the beast.
    static Json stagger(double duration, double force) {
        Json a = {{"duration", duration}};
        a["bones"]["root"]["rotate"] = turns(duration, {{0.3, 7 * force}});
        a["bones"]["root"]["move"] = ways(duration, {{0.3, 22 * force, 4}});
        a["bones"]["head"]["rotate"] = turns(duration, {{0.35, 13 * force}});
        a["bones"]["hair"]["rotate"] = turns(duration, {{0.4, -12 * force}});
        a["bones"]["near"]["rotate"] = turns(duration, {{0.4, 14 * force}});
        a["bones"]["far"]["rotate"] = turns(duration, {{0.4, -14 * force}});
        return a;
    }

    void movements() {
        // An ordered_json keeps its members in a vector, so this reference holds only as long as
        // json itself gains no new key.
        Json& all = json["animations"];
        all["npc_daiji"] = breathe(3.2, 1);
        all["anim_0"] = breathe(3.6, 0.7);
        all["anim_1"] = breathe(3.2, 1);
        all["anim_2"] = breathe(2.4, 1.6);
        all["anim_3"] = breathe(2.8, 1.3);
        all["attack"] = pounce(0.7, 1);
        all["gongji"] = pounce(1.1, 1.3);
        all["hit"] = stagger(0.45, 1);
        all["ch1"] = stagger(0.4, 0.8);
        all["ch2"] = stagger(0.3, 1);
        all["ch3"] = stagger(0.4, 0.4);
        all["win"] = breathe(1.6, 1.4);
        // These replace what breathe() set for head and near limb and add a turn of the root;
        // body, tail and far limb go on breathing.
        all["win"]["bones"]["head"]["rotate"] = turns(1.6, {{0.25, 14}, {0.75, 12}});
        all["win"]["bones"]["near"]["rotate"] =
            turns(1.6, {{0.3, beast.lifts * 0.7}, {0.7, beast.lifts * 0.6}});
        all["win"]["bones"]["root"]["rotate"] = turns(1.6, {{0.25, 6}, {0.75, 5}});
    }

    // Only a reference: the beast must outlive this object.
    const Beast& beast;
    const std::string name;
    // It must stay declared before size, which is computed from it; members are initialised in
    // this order.
    const Extent whole;
    const double size;
    Json json;
    std::vector<Drawn> frames;
};

} // namespace

void saveBeast(const Beast& beast, const Piece& piece, const std::filesystem::path& folder) {
    BeastFigure(beast, piece.name).save(folder);
}
