// People as skeletons: the parts of a portrait, hung on bones that breathe, strike and stagger.
#include "figure.h"

#include <array>
#include <cmath>
#include <functional>
#include <nlohmann/json.hpp>

#include "beasts.h"
#include "kinds.h"
#include "person.h"
#include "sheet.h"

namespace {

using Json = nlohmann::ordered_json;

// Pixels for one of a body's 330 units: a head then reaches to 590, where the stage wants heads.
constexpr double SIZE = 2.2;

struct Box {
    double left, top, right, bottom;
};

class Figure {
public:
    explicit Figure(const Piece& piece)
        : piece(piece), person(piece), hold(holdOf(person)), beast(beastOf(piece)) {}

    void save(const std::filesystem::path& folder) {
        bones();
        if (beast)
            animal();
        else
            human();
        animations();
        const auto place = folder / piece.name;
        const std::string name = std::filesystem::path(piece.name).filename().string();
        saveSheet(std::move(frames), place / (name + "0"));
        saveText(json.dump() + "\n", place / (name + ".json"));
    }

private:
    void animal() {
        const double body = beast->bodySize / 2, head = beast->headSize / 2, behind = beast->behindSize / 2;
        const Colour tint = rgb(beast->tint);
        slot("train", "hair", "train");
        slot("skirt", "hips", "skirt");
        slot("head", "head", "head");
        slot("face", "head", "open");
        part("default", "train", "train", {-behind * 1.4, -behind * 1.4, behind * 1.4, behind * 1.4},
             [&](Brush& b) { drawParts(b, beast->behind, -behind, -behind, behind * 2, tint); });
        part("default", "skirt", "skirt", {-body * 1.1, -body * 1.7, body * 1.1, body * 0.5},
             [&](Brush& b) { drawParts(b, beast->body, -body, -body * 1.6, body * 2, tint); });
        part("default", "head", "head", {-head * 1.3, -head * 1.5, head * 1.3, head * 1.3},
             [&](Brush& b) { drawParts(b, beast->head, -head, -head, head * 2, tint); });
        for (const char* skin : {"skin_zhengchang", "skin_baoyi"}) json["skins"][skin] = Json::object();
    }

    void bone(const char* name, const char* parent, double x, double y, double turn = 0) {
        Json bone = {{"name", name}, {"x", x * SIZE}, {"y", y * SIZE}, {"rotation", turn}};
        if (*parent) bone["parent"] = parent;
        json["bones"].push_back(bone);
    }

    void slot(const char* name, const char* bone, const char* shown) {
        json["slots"].push_back({{"name", name}, {"bone", bone}, {"attachment", shown}});
    }

    void bones() {
        json["size"] = {200 * SIZE, 330 * SIZE};
        bone("root", "", 0, 0);
        // A beast's tail sways with the bone that is a person's hair.
        const double waist = beast ? beast->bodySize * 0.2 : WAIST;
        bone("hips", "root", 0, waist);
        bone("body", "hips", 0, 0);
        bone("head", "body", 0, beast ? beast->headHeight - waist : NECK);
        if (!beast) {
            json["bones"].back()["scaleX"] = HEAD_WIDTH;
            json["bones"].back()["scaleY"] = HEAD_HEIGHT;
        }
        if (beast)
            bone("hair", "body", 0, beast->bodySize * 0.4);
        else
            bone("hair", "head", 0, 40);
        bone("zhxd", "head", 0, beast ? beast->headSize * 0.55 : 70);
        bone("hit", "body", 0, 20);
        bone("far", "body", SHOULDER_SIDE, SHOULDER, -6);
        bone("near", "body", -SHOULDER_SIDE, SHOULDER, hold.arm);
        bone("thing", "near", HAND_X, -HAND_Y, hold.thing - hold.arm);
        slot("shade", "root", "shade");
        part("default", "shade", "shade", {-62, -9, 62, 9}, [](Brush& b) {
            b.oval(0, 0, 60, 8);
            b.fillRound(0, 0, 60, rgb(0, 0.45), rgb(0, 0));
        });
    }

    void human() {
        slot("train", "body", "train");
        if (hold.behind) slot("thing", "thing", "thing");
        slot("hairback", "hair", "hairback");
        slot("skirt", "hips", "skirt");
        slot("chest", "body", "chest");
        slot("far", "far", "far");
        if (!hold.behind) slot("thing", "thing", "thing");
        slot("near", "near", "near");
        slot("head", "head", "head");
        slot("face", "head", "open");
        slot("hairfront", "head", "hairfront");
        part("default", "hairback", "hairback", {-58, -40, 44, 122}, [&](Brush& b) {
            cairo_translate(b.cr, 0, 40);
            drawHairBack(b, person);
        });
        part("default", "head", "head", {-30, -68, 30, -3}, [&](Brush& b) { drawHead(b, person); });
        part("default", "hairfront", "hairfront", {-36, -96, 34, 18},
             [&](Brush& b) { drawHairFront(b, person); });
        if (person.prop != "none")
            part("default", "thing", "thing", thingBox(), [&](Brush& b) { drawProp(b, person); });
        clothes("default", person);
        Person torn = person;
        torn.robe = mix(person.under, person.robe, 0.25);
        torn.trim = darker(torn.robe, 0.18);
        torn.garment = 0;
        clothes("skin_baoyi", torn);
        // Heroines have a robe for festive days.
        if (piece.name.starts_with("harem_")) {
            Person festive = person;
            festive.robe = mix(rgb(0xc8323c), person.robe, 0.16);
            festive.trim = rgb(0xf0c45a);
            festive.under = rgb(0xfff0dc);
            festive.garment = 2;
            clothes("skin_jieri", festive);
            // Nothing is carried then.
            part("skin_jieri", "thing", "thing", {-1, -1, 1, 1}, [](Brush&) {});
        }
        const std::pair<const char*, Mood> moods[] = {
            {"default", Mood::Calm},     {"skin_zhengchang", Mood::Calm}, {"skin_weixiao", Mood::Smile},
            {"skin_haixiu", Mood::Shy},  {"skin_kaixin", Mood::Happy},    {"skin_shengqi", Mood::Angry},
            {"skin_shangxin", Mood::Sad}};
        for (const auto& [skin, mood] : moods)
            for (bool shut : {false, true}) {
                if (std::string(skin) == "skin_zhengchang") {
                    json["skins"][skin] = Json::object();
                    continue;
                }
                part(skin, "face", shut ? "shut" : "open", {-30, -50, 30, person.beard ? 30.0 : -6.0},
                     [&, mood = mood](Brush& b) { drawFace(b, person, mood, shut); });
            }
    }

    // What changes with the clothes.
    void clothes(const char* skin, const Person& look) {
        part(skin, "train", "train", {-82, -58, 82, 132}, [&](Brush& b) { drawTrain(b, look); });
        part(skin, "skirt", "skirt", {-46, -11, 46, 146}, [&](Brush& b) { drawSkirt(b, look); });
        part(skin, "chest", "chest", {-38, -80, 38, 10}, [&](Brush& b) { drawChest(b, look); });
        part(skin, "near", "near", {-40, -12, 14, 93}, [&](Brush& b) { drawSleeve(b, look, true); });
        part(skin, "far", "far", {-14, -12, 40, 93}, [&](Brush& b) {
            cairo_scale(b.cr, -1, 1);
            drawSleeve(b, look, false);
        });
    }

    Box thingBox() const {
        if (person.prop == "umbrella") return {-82, -190, 82, 24};
        if (person.prop == "spear" || person.prop == "staff") return {-13, -150, 13, 93};
        if (person.prop == "fan") return {-44, -50, 44, 34};
        if (person.prop == "flute") return {-6, -42, 8, 72};
        if (person.prop == "zither") return {-46, -66, 46, 70};
        if (person.prop == "bow") return {-14, -56, 24, 56};
        return {-14, -28, 18, 104};
    }

    // Draws a part around its bone and enters it into a skin.
    void part(const std::string& skin, const char* slot, const char* attachment, Box box,
              const std::function<void(Brush&)>& draw) {
        Piece frame;
        frame.name = (skin == "default" ? "" : skin + "/") + std::string(slot) +
                     (slot == std::string(attachment) ? "" : std::string("_") + attachment) + ".png";
        frame.width = static_cast<int>(std::ceil((box.right - box.left) * SIZE));
        frame.height = static_cast<int>(std::ceil((box.bottom - box.top) * SIZE));
        Brush brush(frame.width, frame.height);
        cairo_scale(brush.cr, SIZE, SIZE);
        cairo_translate(brush.cr, -box.left, -box.top);
        draw(brush);
        json["skins"][skin][slot][attachment] = {{"frame", frame.name},
                                                 {"x", (box.left * SIZE) + frame.width / 2.0},
                                                 {"y", -((box.top * SIZE) + frame.height / 2.0)}};
        frames.push_back({frame, halved(brush.surface())});
    }

    // Keys of an even to-and-fro around the set-up pose.
    static Json sway(double duration, double reach, double phase = 0) {
        Json keys = Json::array();
        for (int i = 0; i <= 4; ++i)
            keys.push_back(
                {duration * i / 4, reach * (std::sin(M_PI / 2 * i + phase) - std::sin(phase)), "sine"});
        return keys;
    }

    static Json idle(double duration, double life) {
        Json a = {{"duration", duration}};
        a["bones"]["body"]["move"] = {
            {0, 0, 0, "sine"}, {duration / 2, 0, -2.6 * life, "sine"}, {duration, 0, 0}};
        a["bones"]["body"]["rotate"] = sway(duration, 0.5 * life);
        a["bones"]["head"]["rotate"] = sway(duration, 1.5 * life, 0.6);
        a["bones"]["hair"]["rotate"] = sway(duration, 1.6 * life, 2.2);
        a["bones"]["hips"]["rotate"] = sway(duration, -0.5 * life);
        a["bones"]["near"]["rotate"] = sway(duration, 2.2 * life, 0.3);
        a["bones"]["far"]["rotate"] = sway(duration, -2.2 * life, 0.3);
        const double blink = duration * 0.72;
        a["slots"]["face"]["attachment"] = {{0, "open"}, {blink, "shut"}, {blink + 0.12, "open"}};
        return a;
    }

    void animations() {
        Json& all = json["animations"];
        all["npc_daiji"] = idle(3.2, 1);
        all["anim_0"] = idle(3.6, 0.7);
        all["anim_1"] = idle(3.2, 1);
        // livelier, a nod and a wave of the hand
        all["anim_2"] = idle(2.4, 1.6);
        all["anim_2"]["bones"]["far"]["rotate"] = {{0, 0, "sine"},     {0.5, -52, "sine"}, {0.8, -40, "sine"},
                                                   {1.1, -54, "sine"}, {1.4, -40, "sine"}, {2.4, 0}};
        all["anim_3"] = idle(2.8, 1.3);
        // a kiss that is blown from the hand
        all["weixiao_feiwen_2"] = idle(2, 1.2);
        all["weixiao_feiwen_2"]["bones"]["far"]["rotate"] = {
            {0, 0, "sine"}, {0.4, -74, "sine"}, {0.9, -68, "sine"}, {1.3, -44, "sine"}, {2, 0}};
        // How the small assistant tells her lines: pointing, cheering, clapping, coaxing, sobbing.
        gesture("weixiao_yindao_1", {-84, -78, -84}, {0, 0, 0}, 2);
        gesture("weixiao_yindao_2", {-112, -100, -112}, {0, 0, 0}, -3);
        gesture("weixiao_jiayou", {-150, -120, -150}, {12, 8, 12}, -4);
        gesture("weixiao_paishou", {-62, -40, -62}, {62, 40, 62}, 2);
        gesture("weixiao_feiwen_1", {-74, -60, -40}, {0, 0, 0}, 3);
        gesture("weixiao_sajiao_1", {-30, -46, -30}, {30, 46, 30}, 7);
        gesture("shangxin_paishou2", {-56, -44, -56}, {56, 44, 56}, 6);
        gesture("shangxin_kuqi", {-96, -92, -96}, {10, 10, 10}, 12);
        all["attack"] = strike(0.7, 1);
        all["gongji"] = strike(1.1, 1.3);
        all["hit"] = stagger(0.45, 1);
        all["ch1"] = stagger(0.4, 0.8);
        all["ch2"] = stagger(0.3, 1);
        all["ch3"] = {{"duration", 0.4},
                      {"bones",
                       {{"body", {{"rotate", {{0, -6, "sine"}, {0.4, 0}}}}},
                        {"root", {{"move", {{0, -10, 0, "sine"}, {0.4, 0, 0}}}}}}},
                      {"slots", {{"face", {{"attachment", {{0, "shut"}, {0.2, "open"}}}}}}}};
        all["win"] = idle(1.6, 1.4);
        all["win"]["bones"]["near"]["rotate"] = {
            {0, 0, "sine"}, {0.4, 120, "sine"}, {1.2, 126, "sine"}, {1.6, 120}};
        all["win"]["bones"]["root"]["move"] = {{0, 0, 0, "sine"}, {0.3, 0, 26, "sine"}, {0.6, 0, 0}};
    }

    // The arms go to three places and sink again; the head leans with them.
    void gesture(const char* name, const std::array<double, 3>& far, const std::array<double, 3>& near,
                 double head) {
        Json a = idle(1, 0.8);
        auto arm = [](const std::array<double, 3>& to) -> Json {
            return {
                {0, 0, "sine"}, {0.25, to[0], "sine"}, {0.5, to[1], "sine"}, {0.75, to[2], "sine"}, {1, 0}};
        };
        a["bones"]["far"]["rotate"] = arm(far);
        a["bones"]["near"]["rotate"] = arm(near);
        a["bones"]["head"]["rotate"] = arm({head, head * 0.6, head});
        json["animations"][name] = a;
    }

    Json strike(double duration, double force) const {
        const double ready = duration * 0.3, blow = duration * 0.45, hold = duration * 0.65;
        Json a = {{"duration", duration}};
        a["bones"]["near"]["rotate"] = {{0, 0, "sine"},
                                        {ready, 150 * force, "sine"},
                                        {blow, 20, "sine"},
                                        {hold, 14, "sine"},
                                        {duration, 0}};
        a["bones"]["thing"]["rotate"] = {
            {0, 0, "sine"}, {ready, 40, "sine"}, {blow, 70, "sine"}, {hold, 66, "sine"}, {duration, 0}};
        a["bones"]["body"]["rotate"] = {{0, 0, "sine"},
                                        {ready, 7 * force, "sine"},
                                        {blow, -11 * force, "sine"},
                                        {hold, -9, "sine"},
                                        {duration, 0}};
        a["bones"]["hair"]["rotate"] = {
            {0, 0, "sine"}, {ready, -8, "sine"}, {blow, 14, "sine"}, {duration, 0}};
        a["bones"]["root"]["move"] = {{0, 0, 0, "sine"},
                                      {ready, 14, 0, "sine"},
                                      {blow, -34 * force, 0, "sine"},
                                      {hold, -30, 0, "sine"},
                                      {duration, 0, 0}};
        a["events"] = {{blow, "hit"}};
        return a;
    }

    static Json stagger(double duration, double force) {
        Json a = {{"duration", duration}};
        a["bones"]["body"]["rotate"] = {{0, 0, "sine"}, {duration * 0.3, 12 * force, "sine"}, {duration, 5}};
        a["bones"]["head"]["rotate"] = {{0, 0, "sine"}, {duration * 0.35, 12 * force, "sine"}, {duration, 3}};
        a["bones"]["hair"]["rotate"] = {{0, 0, "sine"}, {duration * 0.4, -12 * force, "sine"}, {duration, 0}};
        a["bones"]["far"]["rotate"] = {{0, 0, "sine"}, {duration * 0.4, -26 * force, "sine"}, {duration, -6}};
        a["bones"]["near"]["rotate"] = {{0, 0, "sine"}, {duration * 0.4, 26 * force, "sine"}, {duration, 6}};
        a["bones"]["root"]["move"] = {
            {0, 0, 0, "sine"}, {duration * 0.3, 22 * force, 4, "sine"}, {duration, 8, 0}};
        a["slots"]["face"]["attachment"] = {{0, "shut"}, {duration * 0.9, "open"}};
        return a;
    }

    const Piece& piece;
    const Person person;
    const Hold hold;
    const Beast* const beast;
    Json json;
    std::vector<Drawn> frames;
};

} // namespace

void saveFigure(const Piece& piece, const std::filesystem::path& folder) {
    Figure(piece).save(folder);
}
