// What the player does for his partners, as ModelRole asks the server for it.
#include "game/partners/model_role.h"
#include "game/stage/sounds.h"

// The answer only brings a sound here; the worn gear is not changed by this handler.
void ModelRole::equipOne_REQ(int64_t id, int gear, Done done) {
    ask(
        "7.0", Record{{"partnerId", id}, {"baseEquipId", gear}},
        [](const Value&) { playSound("huobanzizhi"); }, std::move(done));
}

void ModelRole::equipAuto_REQ(int64_t id, Done done) {
    ask(
        "7.1", Record{{"partnerId", id}}, [](const Value&) { playSound("chuanzhuangbei"); }, std::move(done));
}

void ModelRole::upQuality_REQ(int64_t id, Done done) {
    ask(
        "2.10", Record{{"partnerId", id}},
        [this, id](const Value& answer) {
            // Looked up by id only when the answer is there, since the partner may have gone or
            // moved in the meantime. Without him neither the tips nor the event follow.
            Partner* partner = find(id);
            if (!partner) return;
            // An answer without gear leaves the old pieces in place instead of clearing them.
            if (answer.has("equips")) partner->equips = Partner::readEquips(answer["equips"]);
            partner->update(Record{{"quality", answer["afterQuality"]}, {"combat", answer["afterCombat"]}});
            // Before the event, so that its listeners already find the new tips.
            updateCharacterTipData();
            raise(Event::ROLE_EQUIP_CHANGE, Record{{"instanceId", id},
                                                   {"qualityUp", true},
                                                   {"qualityOld", answer["beforeQuality"]},
                                                   {"quality", answer["afterQuality"]},
                                                   {"combatOld", answer["beforeCombat"]},
                                                   {"combat", answer["afterCombat"]}});
        },
        std::move(done));
}

void ModelRole::uplevelSkill_REQ(int64_t skill, int64_t id) {
    // Unlike a rise in quality, the event and the sound follow even when the partner isn't found.
    askEach("6.1", Record{{"skillKey", skill}, {"cId", id}}, [this, skill, id](const Value& answer) {
        // The old level serves as fallback when the answer carries none. Tips are counted after
        // the change, because the next level may cost more or ask for a higher partner.
        if (Partner* partner = find(id))
            for (PartnerSkill& one : partner->skills)
                if (one.id == skill) one.level = answer["level"].integer(one.level);
        updateCharacterTipData();
        raise(SKILL_UP_LEVEL_SUCCESS, Record{{"skillKey", skill}, {"level", answer["level"]}});
        playSound("jinengshengji");
    });
}

void ModelRole::compoundCharacter_REQ(int baseId, Done done) {
    ask(
        "2.7", Record{{"fatherKey", baseId}}, [](const Value&) {}, std::move(done));
}

void ModelRole::upJingjie_REQ(int64_t id, std::function<void(const std::optional<RealmStep>&)> done) {
    // Shared by both handlers below: the first fills it from the answer, the second passes it on.
    // If no answer filled it, `done` gets an empty optional, and that is how the caller learns of
    // a failure. The partner himself is not changed here.
    auto step = std::make_shared<std::optional<RealmStep>>();
    ask(
        "2.6", Record{{"mercenaryId", id}},
        [step, id](const Value& answer) {
            *step = {id, answer["beforeRealm"].integer(), answer["afterRealm"].integer(),
                     answer["beforeCombat"].integer(), answer["afterCombat"].integer()};
        },
        [step, done = std::move(done)](bool) { done(*step); });
}
