// People as skeletons: the parts of a portrait, hung on bones that breathe, strike and stagger.
#include "figure.h"

#include <array>
#include <cmath>
#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "kinds.h"
#include "people.h"
#include "person.h"
#include "sheet.h"

namespace {

using Json = nlohmann::ordered_json;

// Pixels for one of a body's 330 units: a head then reaches to 590, where the stage wants heads.
constexpr double SIZE = 2.2;
// What a slot shows in a fight.
constexpr const char* READY = "ready";

// Gathers one person's skeleton in json and the pictures for it in frames. The skins hold pictures
// by slot and attachment; the animations hold keys that are differences from the pose person.home,
// and switch attachments by name. A name used in hold or makeReady therefore has to be one that
// clothes, hands or arm has entered.
class Figure {
public:
    // The members are set up in the order of their declaration, so piece is ready when person is
    // made from it, and isHeroine is known by the time the body runs.
    explicit Figure(const Piece& drawn) : piece(described(drawn)), person(piece) {
        // Only heroines have an idle animation of their own for a fight; others take up their weapons as they
        // stand.
        if (isHeroine) return;
        // Kept aside because the next line overwrites the whole fighting pose. Of that pose just
        // near and far of the stance survive; arms, lean and the rest become those of home.
        const Stance stance = person.ready.stance;
        person.ready = person.home;
        person.ready.stance.near = stance.near;
        person.ready.stance.far = stance.far;
    }

    // To be called once: the steps add to json, and the frames are moved away at the end. For a
    // piece named "a/b" the files go into the folder a/b, as b0 for the sheet and b.json for the
    // skeleton.
    void save(const std::filesystem::path& folder) {
        bones();
        human();
        animations();
        const auto place = folder / piece.name;
        const std::string name = std::filesystem::path(piece.name).filename().string();
        saveSheet(std::move(frames), place / (name + "0"));
        saveText(json.dump() + "\n", place / (name + ".json"));
    }

private:
    // shown is the attachment a slot has until an animation changes it. The first push_back turns
    // the empty json value into an array.
    void slot(const std::string& name, const std::string& bone, const std::string& shown) {
        json["slots"].push_back({{"name", name}, {"bone", bone}, {"attachment", shown}});
    }

    void bones() {
        json["size"] = {200 * SIZE, 330 * SIZE};
        for (const Bone& bone : bonesOf(person)) {
            // Lengths are scaled from the units of the body to pixels, angles stay as they are.
            Json entry = {
                {"name", bone.name}, {"x", bone.x * SIZE}, {"y", bone.y * SIZE}, {"rotation", bone.turn}};
            // Parent and scales are written just where they differ from the plain case: no parent,
            // and a scale of 1.
            if (!bone.parent.empty()) entry["parent"] = bone.parent;
            if (bone.wide != 1) entry["scaleX"] = bone.wide;
            if (bone.high != 1) entry["scaleY"] = bone.high;
            json["bones"].push_back(entry);
        }
        // Entered before the slots of the body, which human() adds afterwards.
        slot("shade", "root", "shade");
        part("default", "shade", "shade", [](Brush& b) {
            b.oval(0, 0, 60, 8);
            b.fillRound(0, 0, 60, rgb(0, 0.45), rgb(0, 0));
        });
    }

    // The order counts. arm() copies pictures from "default" and adds to "skin_baoyi", so
    // clothes() and hands() have to come first; emptyHand() needs the resting hand that hands()
    // remembers.
    void human() {
        // These look the same in any dress and are drawn here once. Clothes, free hands and faces
        // get their slots in the loop below, but their pictures from later steps.
        static const std::set<std::string> ALIKE = {"train", "thing", "hairback", "head", "hairfront"};
        for (const auto& [name, bone, draw] : partsOf(person)) {
            // The face has no picture called "face", just "open" and "shut", so it has to start
            // with one of them.
            slot(name, bone, name == "face" ? "open" : name);
            if (ALIKE.contains(name) || (name == "nearpalm" && person.holds))
                part("default", name, name, [&, draw = draw](Brush& b) { draw(b, person); });
        }
        clothes("default", person);
        hands();
        // A copy, so that the colours of person stay untouched. The robe becomes three quarters
        // the colour of what is worn under it, and the trim is then taken from that new robe, not
        // from the old one.
        Person torn = person;
        torn.colours["robe"] = mix(person.colours["under"], person.colours["robe"], 0.25);
        torn.colours["trim"] = darker(torn.colours["robe"], 0.18);
        torn.worn.erase("embroidered");
        clothes("skin_baoyi", torn);
        Json& skins = json["skins"];
        // makeReady() switches the skirt to READY; this skin has a skirt of its own and so offers
        // the same picture under that name too.
        skins["skin_baoyi"]["skirt"][READY] = skins["skin_baoyi"]["skirt"]["skirt"];
        // Heroines have a robe for festive days, and carry nothing then.
        if (isHeroine) {
            // The robe turns mostly red and keeps 0.16 of its own colour, so that the heroines
            // still differ a little.
            Person festive = person;
            festive.colours["robe"] = mix(rgb(0xc8323c), person.colours["robe"], 0.16);
            festive.colours["trim"] = rgb(0xf0c45a);
            festive.colours["under"] = rgb(0xfff0dc);
            clothes("skin_jieri", festive);
            // An empty picture takes the place of the thing that "default" would show.
            part("skin_jieri", "thing", "thing", [](Brush&) {});
            // The hand in "default" is closed around the thing, so an open one replaces it where
            // something is held.
            if (person.holds) skins["skin_jieri"]["nearpalm"]["nearpalm"] = emptyHand();
            // A fight shows the same festive pictures: without READY here, the skin would have no
            // answer of its own when makeReady() asks for it. The loop adds to the inner objects,
            // not to the one it walks over.
            for (auto& [slot, pictures] : skins["skin_jieri"].items())
                if (slot == "skirt" || slot == "thing" || slot == "nearpalm")
                    pictures[READY] = pictures[slot];
        }
        arm();
        const std::pair<const char*, Mood> moods[] = {
            {"default", Mood::Calm},     {"skin_zhengchang", Mood::Calm}, {"skin_weixiao", Mood::Smile},
            {"skin_haixiu", Mood::Shy},  {"skin_kaixin", Mood::Happy},    {"skin_shengqi", Mood::Angry},
            {"skin_shangxin", Mood::Sad}};
        for (const auto& [skin, mood] : moods)
            for (bool shut : {false, true}) {
                // This skin holds what arm() has put into it and gets no faces of its own.
                if (std::string(skin) == "skin_zhengchang") continue;
                part(skin, "face", shut ? "shut" : "open",
                     [&, mood = mood](Brush& b) { drawFace(b, person, mood, shut); });
            }
    }

    // What a fight changes. Whoever only talks, in whatever mood, leaves his weapon in its sheath.
    void arm() {
        // The skin is created even if nothing in it changes. ordered_json keeps the members of an
        // object in a vector, so adding another skin could move fighter; the code below uses skins
        // that exist already.
        Json &skins = json["skins"], &fighter = skins["skin_zhengchang"] = Json::object();
        Person armed = person;
        // Sleeves and parts are worked out from home, so the copy gets the fighting pose in that
        // place.
        armed.home = person.ready;
        armed.isDrawn = true;
        // The slots that makeReady() switches to READY, and whether their picture really differs
        // in a fight. A thing changes if it is worn in a sheath and not drawn yet, a hand if it
        // holds something and its arm moves.
        const std::map<std::string, bool> changes = {
            {"skirt", !(person.ready.stance == person.home.stance)},
            {"thing", person.wears(Place::Sheath) && !person.isDrawn},
            {"nearpalm", person.holds && !(person.ready.near == person.home.near)}};
        for (const auto& [slot, bone, draw] : partsOf(armed)) {
            const auto change = changes.find(slot);
            if (change == changes.end()) continue;
            // "default" gets its ordinary picture under the name READY, changed or not, so that
            // the name can be found for all three slots.
            skins["default"][slot][READY] = skins["default"][slot][slot];
            if (!change->second) continue;
            part("skin_zhengchang", slot, READY, [&, draw = draw](Brush& b) { draw(b, armed); });
            // Torn clothes show the drawn weapon and the hand on it as well. The skirt is left
            // out, since that skin has its own.
            if (slot != "skirt") skins["skin_baoyi"][slot][READY] = fighter[slot][READY];
        }
    }

    // The same picture on the other side of the body.
    static Json mirrored(Json entry) {
        // Mirroring twice gives the first picture back: x changes its sign again and scaleX goes
        // from none to -1 to 1. The entry must come without a scaleX or with -1.
        entry["x"] = -entry["x"].get<double>();
        entry["scaleX"] = entry.contains("scaleX") ? 1 : -1;
        return entry;
    }

    // What free hands do, in rest and while somebody tells something.
    void hands() {
        Json &far = json["skins"]["default"]["farpalm"], &near = json["skins"]["default"]["nearpalm"];
        for (const std::string pose : {"rest", "open", "point", "sign", "fist"}) {
            // A pose somebody shows at rest. The near hand counts just when it is free.
            const bool isOwn = pose == person.farHand || (pose == person.nearHand && !person.holds);
            // Others than heroines need their own poses and "open", which is the one hold() uses
            // for them; the rest would be pictures for nothing.
            if (!isHeroine && !isOwn && pose != "open") continue;
            part("default", "farpalm", pose, [&](Brush& b) { drawFreeHand(b, person, pose); });
            // The near hand takes the picture as it was drawn, the far one its mirror image, so
            // one frame serves both. The copies for near and resting have to be made before far is
            // mirrored.
            if (!person.holds) near[pose] = far[pose];
            if (pose == "rest") resting = far[pose];
            far[pose] = mirrored(far[pose]);
        }
        // The slots start with an attachment of their own name, and hold() goes back to it, so the
        // pose at rest is entered under that name as well.
        far["farpalm"] = far[person.farHand];
        if (!person.holds) near["nearpalm"] = near[person.nearHand];
    }

    // The empty hand of somebody whose hand turns with what he carries.
    Json emptyHand() const {
        // Relies on resting, which hands() fills for heroines, the ones this is called for.
        const auto& [stance, near, far, thing] = person.home;
        // upper and lower add up to the direction of the forearm. The slot follows the thing
        // instead, so the difference has to be made up: with 20, 30 and a thing at 10 the turn is
        // 40.
        const double turn = near.upper + near.lower - thing, angle = turn * M_PI / 180;
        const double x = resting["x"], y = resting["y"].get<double>() + HAND * SIZE;
        // The frame is used again; its offset from the bone is turned along with it, or the hand
        // would come off the wrist.
        return {{"frame", resting["frame"]},
                {"x", x * std::cos(angle) + y * std::sin(angle)},
                {"y", y * std::cos(angle) - x * std::sin(angle)},
                {"rotation", turn}};
    }

    // What changes with the clothes. Both arms wear the same.
    void clothes(const std::string& skin, const Person& look) {
        // Just the near arm is drawn. The far arm is made from its pictures below, which saves
        // frames.
        static const std::set<std::string> CLOTHES = {"skirt", "chest", "near", "nearhand"};
        for (const BodyPart& each : partsOf(look))
            if (CLOTHES.contains(each.slot))
                part(skin, each.slot, each.slot, [&](Brush& b) { each.draw(b, look); });
        Json& all = json["skins"][skin];
        all["far"]["far"] = mirrored(all["near"]["near"]);
        // A sleeve raised on one side looks like one hanging on the other, mirrored. So the near
        // picture is mirrored if both arms are raised or both hang, and taken as it is if they
        // differ.
        all["farhand"]["farhand"] = isRaised(look.home.near) == isRaised(look.home.far)
                                        ? mirrored(all["nearhand"]["nearhand"])
                                        : all["nearhand"]["nearhand"];
        // Enters both states of the sleeve. If the near arm is raised at home, "raised" is the
        // picture as drawn and "hanging" its mirror image. drawn is a copy, because adding keys to
        // the slot may move the entry it came from.
        for (const auto& [slot, arm] : {std::pair("farhand", look.home.far), {"nearhand", look.home.near}}) {
            const Json drawn = all[slot][slot];
            all[slot][sleeveOf(arm)] = drawn;
            all[slot][isRaised(arm) ? "hanging" : "raised"] = mirrored(drawn);
        }
    }

    // These two words are also the keys that clothes() writes, so they have to change together.
    static const char* sleeveOf(const Arm& arm) { return isRaised(arm) ? "raised" : "hanging"; }

    // Draws a part around its bone and enters it into a skin.
    void part(const std::string& skin, const std::string& slot, const std::string& attachment,
              const std::function<void(Brush&)>& draw) {
        // The name of the frame tells skin, slot and attachment: "skirt.png" in "default",
        // "skin_haixiu/face_shut.png" elsewhere. An attachment named like its slot is not
        // repeated.
        FittedPart fitted = drawFitted((skin == "default" ? "" : skin + "/") + slot +
                                           (slot == attachment ? "" : "_" + attachment) + ".png",
                                       SIZE, draw);
        // The name has to be read before the picture is moved into frames. y changes its sign
        // because a drawing counts downwards and the skeleton upwards.
        json["skins"][skin][slot][attachment] = {
            {"frame", fitted.drawn.piece.name}, {"x", fitted.x}, {"y", -fitted.y}};
        frames.push_back(std::move(fitted.drawn));
    }

    // Keys of an even to-and-fro around the set-up pose.
    static Json sway(double duration, double reach, double phase = 0) {
        // Five keys, a quarter of the duration apart. Taking off sin(phase) makes the first and
        // last key 0, so that the movement starts from the set-up pose and can be repeated without
        // a jump. A reach of 2 without phase gives 0, 2, 0, -2, 0.
        Json keys = Json::array();
        for (int i = 0; i <= 4; ++i)
            keys.push_back(
                {duration * i / 4, reach * (std::sin(M_PI / 2 * i + phase) - std::sin(phase)), "sine"});
        return keys;
    }

    // life scales how far everything moves, duration how long it takes. Movements that are laid
    // over this one replace the keys of whole bones, they do not add to them.
    static Json idle(double duration, double life) {
        Json a = {{"duration", duration}};
        a["bones"]["body"]["move"] = {
            {0, 0, 0, "sine"}, {duration / 2, 0, -2.6 * life, "sine"}, {duration, 0, 0}};
        a["bones"]["body"]["rotate"] = sway(duration, 0.5 * life);
        a["bones"]["head"]["rotate"] = sway(duration, 1.5 * life, 0.6);
        a["bones"]["hair"]["rotate"] = sway(duration, 1.6 * life, 2.2);
        // The hips turn against the body by the same amount.
        a["bones"]["hips"]["rotate"] = sway(duration, -0.5 * life);
        a["bones"]["near"]["rotate"] = sway(duration, 1.6 * life, 0.3);
        a["bones"]["far"]["rotate"] = sway(duration, -1.6 * life, 0.3);
        a["bones"]["nearhand"]["rotate"] = sway(duration, 1.8 * life, 1);
        a["bones"]["farhand"]["rotate"] = sway(duration, -1.8 * life, 1);
        // One blink of 0.12 late in the movement: with a duration of 3.2 the eyes are shut from
        // about 2.30 to 2.42.
        const double blink = duration * 0.72;
        a["slots"]["face"]["attachment"] = {{0, "open"}, {blink, "shut"}, {blink + 0.12, "open"}};
        return a;
    }

    // A pose and its time from the start of the movement. The arm is given as in a Pose, not as a
    // difference; reach() works that out.
    struct Reach {
        double at;
        Arm arm;
    };
    // An arm goes through these poses, and is back at rest when the movement ends.
    void reach(Json& a, bool isNear, const std::vector<Reach>& poses, bool returns = true) const {
        // Keys are written as differences from the arm of the pose from points to. The far side is
        // mirrored, so its sign is turned: from an upper arm at 10 to one at 40 is 30 for the near
        // arm and -30 for the far one.
        const Arm& rest = isNear ? from->near : from->far;
        const double side = isNear ? 1 : -1;
        Json upper = {{0, 0, "sine"}}, lower = upper;
        for (const auto& [at, arm] : poses) {
            upper.push_back({at, side * (arm.upper - rest.upper), "sine"});
            lower.push_back({at, side * (arm.lower - rest.lower), "sine"});
        }
        // Reads the duration, so that has to be in the movement already. The poses are expected in
        // order of time, all before this last key.
        if (returns)
            for (Json* keys : {&upper, &lower}) keys->push_back({a["duration"], 0});
        // Replaces the swaying that idle() has put on these bones.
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
        // The far arm goes up, and the forearm waves between 122 and 96.
        reach(all["anim_2"], false, {{0.5, {40, 122}}, {0.8, {40, 96}}, {1.1, {40, 124}}, {1.4, {40, 96}}});
        hold(all["anim_2"], "open", {40, 122});
        // a kiss that is blown from the hand
        all["weixiao_feiwen_2"] = idle(2, 1.2);
        reach(all["weixiao_feiwen_2"], false, {{0.4, {22, -146}}, {0.9, {24, -144}}, {1.3, {62, 6}}});
        hold(all["weixiao_feiwen_2"], "open", {22, -146});
        // How the small assistant tells her lines: pointing, cheering, clapping, coaxing, curtsying, sobbing.
        const Arm rest = person.home.near;
        // With rest three times the differences are 0, so the near arm keeps still. This works
        // because from still points to home here.
        gesture("weixiao_yindao_1", {{{72, 14}, {68, 16}, {72, 14}}}, {{rest, rest, rest}}, 2, "point");
        gesture("weixiao_yindao_2", {{{80, 34}, {74, 30}, {80, 34}}}, {{rest, rest, rest}}, -3, "point");
        gesture("weixiao_jiayou", {{{52, 120}, {40, 110}, {52, 120}}}, {{rest, rest, rest}}, -4, "fist");
        gesture("weixiao_paishou", {{{20, -112}, {30, -84}, {20, -112}}},
                {{{20, -112}, {30, -84}, {20, -112}}}, 2, "open");
        gesture("weixiao_feiwen_1", {{{22, -146}, {24, -144}, {60, 4}}}, {{rest, rest, rest}}, 3, "open");
        gesture("weixiao_sajiao_1", {{{16, -96}, {24, -106}, {16, -96}}},
                {{{16, -96}, {24, -106}, {16, -96}}}, 7, "fist");
        gesture("weixiao_xianqunzi_1", {{{38, -12}, {44, -16}, {38, -12}}},
                {{{38, -12}, {44, -16}, {38, -12}}}, 9, "fist");
        gesture("shangxin_paishou2", {{{20, -104}, {26, -90}, {20, -104}}},
                {{{20, -104}, {26, -90}, {20, -104}}}, 6, "open");
        gesture("weixiao_sajiao", {{{16, -96}, {24, -106}, {16, -96}}}, {{{16, -96}, {24, -106}, {16, -96}}},
                7, "fist");
        // both hands throw something up into the air
        gesture("weixiao_sahua", {{{40, -130}, {132, 20}, {120, 30}}}, {{{40, -130}, {132, 20}, {120, 30}}},
                -5, "open");
        gesture("shangxin_kuqi", {{{62, -204}, {60, -198}, {62, -204}}}, {{rest, rest, rest}}, 12, "fist");
        // From here on reach() and strike() measure from the fighting pose. Gestures have to stay
        // above this line.
        from = &person.ready;
        all["anim_3"] = idle(2.8, 1.3);
        all["attack"] = strike(0.7, 1);
        all["gongji"] = strike(1.1, 1.3);
        all["hit"] = stagger(0.45, 1);
        all["ch1"] = stagger(0.4, 0.8);
        all["ch2"] = stagger(0.3, 1);
        // Starts pushed aside and comes back to 0, with the eyes opening halfway.
        all["ch3"] = {{"duration", 0.4},
                      {"bones",
                       {{"body", {{"rotate", {{0, -6, "sine"}, {0.4, 0}}}}},
                        {"root", {{"move", {{0, -10, 0, "sine"}, {0.4, 0, 0}}}}}}},
                      {"slots", {{"face", {{"attachment", {{0, "shut"}, {0.2, "open"}}}}}}}};
        all["win"] = idle(1.6, 1.4);
        // The last pose falls on the end of the movement, so no key is added there and the arm
        // stays up.
        reach(all["win"], true, {{0.4, {140, 20}}, {1.2, {146, 26}}, {1.6, {140, 20}}}, false);
        all["win"]["bones"]["root"]["move"] = {{0, 0, 0, "sine"}, {0.3, 0, 26, "sine"}, {0.6, 0, 0}};
        // Blows are struck in the fighting pose by everybody, fighter or not.
        for (const char* name : {"attack", "gongji"}) makeReady(all[name]);
        // Who is no fighter by trade draws only for a blow.
        if (!piece.settings.contains("fights")) return;
        // The idle movement of a fight is anim_3 for heroines and npc_daiji for the others.
        // makeReady() adds to the keys, so a movement may pass through it just once.
        for (const char* name : {"hit", "ch1", "ch2", "ch3", "win", isHeroine ? "anim_3" : "npc_daiji"})
            makeReady(all[name]);
    }

    // Lets a movement that was told from the pose at home begin in that of a fight.
    void makeReady(Json& a) const {
        // The bones are set up in the pose of home, so adding ready minus home to the keys carries
        // the whole movement over. A key that reach() told from ready, pose - ready, becomes pose
        // - home.
        const auto& [home, ready] = std::tie(person.home, person.ready);
        const auto shift = [&](const char* bone, double by) {
            Json& keys = a["bones"][bone]["rotate"];
            // A bone the movement leaves alone gets a single key, which holds it in the fighting
            // pose.
            if (keys.is_null()) keys = {{0, 0}};
            for (Json& key : keys) key[1] = key[1].get<double>() + by;
        };
        shift("body", ready.stance.lean - home.stance.lean);
        shift("head", ready.stance.nod - home.stance.nod);
        shift("near", ready.near.upper - home.near.upper);
        shift("nearhand", ready.near.lower - home.near.lower);
        // The far arm is mirrored, so home and ready change places in the difference.
        shift("far", home.far.upper - ready.far.upper);
        shift("farhand", home.far.lower - ready.far.lower);
        // The thing hangs on the arm and turns with it, so its own angle is what remains after
        // upper and lower. With 90 - 30 - 20 = 40 in a fight and 10 - 10 - 0 = 0 at home, it is
        // shifted by 40.
        shift("thing", ready.thing - ready.near.upper - ready.near.lower -
                           (home.thing - home.near.upper - home.near.lower));
        a["bones"]["hips"]["move"] = {{0, (ready.stance.hips - home.stance.hips) * SIZE, 0}};
        const auto show = [&](const char* slot, const std::string& shown) {
            a["slots"][slot]["attachment"] = Json::array({{0, shown}});
        };
        // arm() has entered READY for these slots in "default", so it is there even for somebody
        // whose pictures do not change.
        for (const char* slot : {"skirt", "thing", "nearpalm"}) show(slot, READY);
        show("nearhand", sleeveOf(ready.near));
        show("farhand", sleeveOf(ready.far));
        if (!(ready.far == home.far)) show("farpalm", person.raisedHand);
    }

    // A free hand opens or closes while its arm is away. Others than heroines know only to open it.
    void hold(Json& a, const char* hand, const Arm& far) const {
        // hands() draws the other poses for them just where they are their own, while "open" is
        // there for everybody.
        if (!isHeroine) hand = "open";
        // The hand changes 0.12 after the start and changes back 0.12 before the end: in a gesture
        // of length 1 at 0.12 and 0.88.
        const double end = a["duration"].get<double>() - 0.12;
        // A near hand that holds something keeps its grip.
        for (const char* slot : {"farpalm", "nearpalm"})
            if (!person.holds || slot == std::string("farpalm"))
                a["slots"][slot]["attachment"] = Json::array({{0, slot}, {0.12, hand}, {end, slot}});
        // The sleeve follows the one pose that is handed in, for the whole time the arm is away.
        a["slots"]["farhand"]["attachment"] =
            Json::array({{0, "farhand"}, {0.12, sleeveOf(far)}, {end, "farhand"}});
    }

    // The arms go to three places and sink again; the head leans with them.
    void gesture(const char* name, const std::array<Arm, 3>& far, const std::array<Arm, 3>& near, double head,
                 const char* hand) {
        // All gestures last 1, which the fixed times below rely on. The calls to reach() and the
        // keys of the head replace what idle() has set for those bones.
        Json a = idle(1, 0.8);
        reach(a, false, {{0.25, far[0]}, {0.5, far[1]}, {0.75, far[2]}});
        reach(a, true, {{0.25, near[0]}, {0.5, near[1]}, {0.75, near[2]}});
        a["bones"]["head"]["rotate"] = {
            {0, 0, "sine"}, {0.25, head, "sine"}, {0.5, head * 0.6, "sine"}, {0.75, head, "sine"}, {1, 0}};
        // The first of the three poses decides how the far sleeve falls.
        hold(a, hand, far[0]);
        json["animations"][name] = a;
    }

    // Swings the thing back and brings it down in front.
    Json strike(double duration, double force) const {
        // For a duration of 0.7 the arm is drawn back at 0.21, strikes at 0.315 and stays down
        // until 0.455.
        const double ready = duration * 0.3, blow = duration * 0.45, hold = duration * 0.65;
        Json a = {{"duration", duration}};
        reach(a, true, {{ready, {96 * force, 58}}, {blow, {66, 8}}, {hold, {58, 4}}});
        // Where the thing points, counted like an arm; some are drawn upright.
        const auto turned = [&](double way, double arm) {
            // way is the direction on the whole; taken off are the arm that carries the thing and
            // the angle it has to the arm at rest, since keys are differences.
            return way - (person.isUpright ? 180 : 0) - arm -
                   (from->thing - from->near.upper - from->near.lower);
        };
        // The second number is upper plus lower of the same moment in reach() above: 96 * force +
        // 58, 66 + 8 and 58 + 4. Whoever changes a pose there has to change it here, or the thing
        // points elsewhere.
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
        // Forwards is towards negative x: a short step back, then the lunge.
        a["bones"]["root"]["move"] = {{0, 0, 0, "sine"},
                                      {ready, 14, 0, "sine"},
                                      {blow, -34 * force, 0, "sine"},
                                      {hold, -30, 0, "sine"},
                                      {duration, 0, 0}};
        // The event falls on the same moment as the blow, so what it sets off meets the lowest
        // point of the swing.
        a["events"] = {{blow, "hit"}};
        return a;
    }

    // Body, head and then arms and hair reach their furthest point one shortly after the other, at
    // 0.3, 0.35 and 0.4 of the duration. Most bones do not return to 0: the body ends at 5 and the
    // root at 8, so the next movement takes over from a slight lean.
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

    // Has to stand before person and isHeroine, which are made from it.
    const Piece piece;
    // from points into this member, so a Figure must not be copied or moved: the copy would go on
    // pointing into the old one.
    Person person;
    // The pose in which the next movements begin and end.
    const Pose* from = &person.home;
    // The picture of a hand that does nothing.
    Json resting;
    // The beginning of the name decides about the festive skin, the full set of hand poses and the
    // fighting stance.
    const bool isHeroine = piece.name.starts_with("harem_");
    Json json;
    std::vector<Drawn> frames;
};

} // namespace

// A Figure lives for this one call, as save() uses up its frames.
void saveFigure(const Piece& piece, const std::filesystem::path& folder) {
    Figure(piece).save(folder);
}
