// People as skeletons: the parts of a portrait, hung on bones that breathe, strike and stagger.
#include "figure.h"

#include <array>
#include <cmath>
#include <functional>
#include <nlohmann/json.hpp>

#include "beasts.h"
#include "kinds.h"
#include "people.h"
#include "person.h"
#include "sheet.h"

namespace {

using Json = nlohmann::ordered_json;

// Pixels for one of a body's 330 units: a head then reaches to 590, where the stage wants heads.
constexpr double SIZE = 2.2;

class Figure {
public:
    explicit Figure(const Piece& drawn) : piece(described(drawn)), person(piece), beast(beastOf(piece)) {}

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
        slot("train", "hair", "train");
        slot("skirt", "hips", "skirt");
        slot("head", "head", "head");
        slot("face", "head", "open");
        part("default", "train", "train",
             [&](Brush& b) { drawBeastPart(b, *beast, beast->behind, beast->behindSize, 0); });
        part("default", "skirt", "skirt", [&](Brush& b) {
            drawBeastPart(b, *beast, beast->body, beast->bodySize, beast->bodySize * 0.3);
        });
        part("default", "head", "head",
             [&](Brush& b) { drawBeastPart(b, *beast, beast->head, beast->headSize, 0); });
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
        const double side = SHOULDER_SIDE * person.broad;
        bone("far", "body", side, SHOULDER, -person.far.upper);
        bone("farhand", "far", 0, -ELBOW, -person.far.lower);
        bone("near", "body", -side, SHOULDER, person.near.upper);
        bone("nearhand", "near", 0, -ELBOW, person.near.lower);
        bone("thing", "nearhand", 0, -HAND, person.thing - person.near.upper - person.near.lower);
        slot("shade", "root", "shade");
        part("default", "shade", "shade", [](Brush& b) {
            b.oval(0, 0, 60, 8);
            b.fillRound(0, 0, 60, rgb(0, 0.45), rgb(0, 0));
        });
    }

    void human() {
        slot("train", "body", "train");
        if (person.isBehind) slot("thing", "thing", "thing");
        slot("hairback", "hair", "hairback");
        const auto farArm = [&] {
            slot("far", "far", "far");
            slot("farhand", "farhand", "farhand");
        };
        if (person.isFarBehind) farArm();
        slot("skirt", "hips", "skirt");
        slot("chest", "body", "chest");
        if (!person.isFarBehind) farArm();
        slot("near", "near", "near");
        if (!person.isBehind) slot("thing", "thing", "thing");
        slot("nearhand", "nearhand", "nearhand");
        slot("head", "head", "head");
        slot("face", "head", "open");
        slot("hairfront", "head", "hairfront");
        part("default", "hairback", "hairback", [&](Brush& b) {
            cairo_translate(b.cr, 0, 40);
            drawPlace(b, person, Place::Back);
        });
        part("default", "head", "head", [&](Brush& b) { drawHead(b, person); });
        part("default", "hairfront", "hairfront", [&](Brush& b) { drawHairFront(b, person); });
        part("default", "thing", "thing", [&](Brush& b) { drawPlace(b, person, Place::Thing); });
        clothes("default", person);
        Person torn = person;
        torn.colours["robe"] = mix(person.colours["under"], person.colours["robe"], 0.25);
        torn.colours["trim"] = darker(torn.colours["robe"], 0.18);
        torn.worn.erase("embroidered");
        clothes("skin_baoyi", torn);
        // Heroines have a robe for festive days, and carry nothing then.
        if (piece.name.starts_with("harem_")) {
            Person festive = person;
            festive.colours["robe"] = mix(rgb(0xc8323c), person.colours["robe"], 0.16);
            festive.colours["trim"] = rgb(0xf0c45a);
            festive.colours["under"] = rgb(0xfff0dc);
            clothes("skin_jieri", festive);
            part("skin_jieri", "thing", "thing", [](Brush&) {});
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
                part(skin, "face", shut ? "shut" : "open",
                     [&, mood = mood](Brush& b) { drawFace(b, person, mood, shut); });
            }
    }

    // What changes with the clothes.
    void clothes(const char* skin, const Person& look) {
        part(skin, "train", "train", [&](Brush& b) { drawPlace(b, look, Place::Train); });
        part(skin, "skirt", "skirt", [&](Brush& b) { drawSkirt(b, look); });
        part(skin, "chest", "chest", [&](Brush& b) { drawChest(b, look); });
        for (const bool isNear : {true, false}) {
            const auto side = [&](Brush& b) {
                if (!isNear) cairo_scale(b.cr, -1, 1);
            };
            const char *arm = isNear ? "near" : "far", *hand = isNear ? "nearhand" : "farhand";
            part(skin, arm, arm, [&](Brush& b) { side(b), drawArm(b, look); });
            part(skin, hand, hand, [&](Brush& b) { side(b), drawPlace(b, look, Place::Forearm); });
        }
    }

    // Draws a part around its bone and enters it into a skin.
    void part(const std::string& skin, const char* slot, const char* attachment,
              const std::function<void(Brush&)>& draw) {
        Piece frame;
        frame.name = (skin == "default" ? "" : skin + "/") + std::string(slot) +
                     (slot == std::string(attachment) ? "" : std::string("_") + attachment) + ".png";
        const Extent box = extentOf(draw);
        frame.width = static_cast<int>(std::ceil((box.right - box.left) * SIZE)) + 2;
        frame.height = static_cast<int>(std::ceil((box.bottom - box.top) * SIZE)) + 2;
        const double left = box.left * SIZE - 1, top = box.top * SIZE - 1;
        Brush brush(frame.width, frame.height);
        cairo_translate(brush.cr, -left, -top);
        cairo_scale(brush.cr, SIZE, SIZE);
        draw(brush);
        json["skins"][skin][slot][attachment] = {
            {"frame", frame.name}, {"x", left + frame.width / 2.0}, {"y", -(top + frame.height / 2.0)}};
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
        a["bones"]["near"]["rotate"] = sway(duration, 1.6 * life, 0.3);
        a["bones"]["far"]["rotate"] = sway(duration, -1.6 * life, 0.3);
        a["bones"]["nearhand"]["rotate"] = sway(duration, 1.8 * life, 1);
        a["bones"]["farhand"]["rotate"] = sway(duration, -1.8 * life, 1);
        const double blink = duration * 0.72;
        a["slots"]["face"]["attachment"] = {{0, "open"}, {blink, "shut"}, {blink + 0.12, "open"}};
        return a;
    }

    struct Reach {
        double at;
        Arm arm;
    };
    // An arm goes through these poses, and is back at rest when the movement ends.
    void reach(Json& a, bool isNear, const std::vector<Reach>& poses, bool returns = true) const {
        const Arm& rest = isNear ? person.near : person.far;
        const double side = isNear ? 1 : -1;
        Json upper = {{0, 0, "sine"}}, lower = upper;
        for (const auto& [at, arm] : poses) {
            upper.push_back({at, side * (arm.upper - rest.upper), "sine"});
            lower.push_back({at, side * (arm.lower - rest.lower), "sine"});
        }
        if (returns)
            for (Json* keys : {&upper, &lower}) keys->push_back({a["duration"], 0});
        a["bones"][isNear ? "near" : "far"]["rotate"] = upper;
        a["bones"][isNear ? "nearhand" : "farhand"]["rotate"] = lower;
    }

    void animations() {
        Json& all = json["animations"];
        all["npc_daiji"] = idle(3.2, 1);
        all["anim_0"] = idle(3.6, 0.7);
        all["anim_1"] = idle(3.2, 1);
        // livelier, a nod and a wave of the hand
        all["anim_2"] = idle(2.4, 1.6);
        reach(all["anim_2"], false, {{0.5, {40, 122}}, {0.8, {40, 96}}, {1.1, {40, 124}}, {1.4, {40, 96}}});
        all["anim_3"] = idle(2.8, 1.3);
        // a kiss that is blown from the hand
        all["weixiao_feiwen_2"] = idle(2, 1.2);
        reach(all["weixiao_feiwen_2"], false, {{0.4, {22, -146}}, {0.9, {24, -144}}, {1.3, {62, 6}}});
        // How the small assistant tells her lines: pointing, cheering, clapping, coaxing, curtsying, sobbing.
        const Arm rest = person.near;
        gesture("weixiao_yindao_1", {{{72, 14}, {68, 16}, {72, 14}}}, {{rest, rest, rest}}, 2);
        gesture("weixiao_yindao_2", {{{80, 34}, {74, 30}, {80, 34}}}, {{rest, rest, rest}}, -3);
        gesture("weixiao_jiayou", {{{52, 120}, {40, 110}, {52, 120}}}, {{rest, rest, rest}}, -4);
        gesture("weixiao_paishou", {{{20, -112}, {30, -84}, {20, -112}}},
                {{{20, -112}, {30, -84}, {20, -112}}}, 2);
        gesture("weixiao_feiwen_1", {{{22, -146}, {24, -144}, {60, 4}}}, {{rest, rest, rest}}, 3);
        gesture("weixiao_sajiao_1", {{{16, -96}, {24, -106}, {16, -96}}},
                {{{16, -96}, {24, -106}, {16, -96}}}, 7);
        gesture("weixiao_xianqunzi_1", {{{38, -12}, {44, -16}, {38, -12}}},
                {{{38, -12}, {44, -16}, {38, -12}}}, 9);
        gesture("shangxin_paishou2", {{{20, -104}, {26, -90}, {20, -104}}},
                {{{20, -104}, {26, -90}, {20, -104}}}, 6);
        gesture("weixiao_sajiao", {{{16, -96}, {24, -106}, {16, -96}}}, {{{16, -96}, {24, -106}, {16, -96}}},
                7);
        // both hands throw something up into the air
        gesture("weixiao_sahua", {{{40, -130}, {132, 20}, {120, 30}}}, {{{40, -130}, {132, 20}, {120, 30}}},
                -5);
        gesture("shangxin_kuqi", {{{62, -204}, {60, -198}, {62, -204}}}, {{rest, rest, rest}}, 12);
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
        reach(all["win"], true, {{0.4, {140, 20}}, {1.2, {146, 26}}, {1.6, {140, 20}}}, false);
        all["win"]["bones"]["root"]["move"] = {{0, 0, 0, "sine"}, {0.3, 0, 26, "sine"}, {0.6, 0, 0}};
    }

    // The arms go to three places and sink again; the head leans with them.
    void gesture(const char* name, const std::array<Arm, 3>& far, const std::array<Arm, 3>& near,
                 double head) {
        Json a = idle(1, 0.8);
        reach(a, false, {{0.25, far[0]}, {0.5, far[1]}, {0.75, far[2]}});
        reach(a, true, {{0.25, near[0]}, {0.5, near[1]}, {0.75, near[2]}});
        a["bones"]["head"]["rotate"] = {
            {0, 0, "sine"}, {0.25, head, "sine"}, {0.5, head * 0.6, "sine"}, {0.75, head, "sine"}, {1, 0}};
        json["animations"][name] = a;
    }

    // Swings the thing back and brings it down in front.
    Json strike(double duration, double force) const {
        const double ready = duration * 0.3, blow = duration * 0.45, hold = duration * 0.65;
        Json a = {{"duration", duration}};
        reach(a, true, {{ready, {96 * force, 58}}, {blow, {66, 8}}, {hold, {58, 4}}});
        // Where the thing points, counted like an arm; some are drawn upright.
        const auto turned = [&](double way, double arm) {
            return way - (person.isUpright ? 180 : 0) - arm -
                   (person.thing - person.near.upper - person.near.lower);
        };
        a["bones"]["thing"]["rotate"] = {{0, 0, "sine"},
                                         {ready, turned(216, 96 * force + 58), "sine"},
                                         {blow, turned(96, 74), "sine"},
                                         {hold, turned(84, 62), "sine"},
                                         {duration, 0}};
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

    const Piece piece;
    Person person;
    const Beast* const beast;
    Json json;
    std::vector<Drawn> frames;
};

} // namespace

void saveFigure(const Piece& piece, const std::filesystem::path& folder) {
    Figure(piece).save(folder);
}
