#pragma once

#include "game/link/model.h"
#include "game/partners/line_up_moves.h"
#include "game/partners/partner.h"
#include "game/partners/partner_tables.h"

#include <map>
#include <optional>
#include <vector>

// The player's partners, as the server tells them. What can be read from the data tables alone stands in
// partner_tables.h, the lists of the partner window in partner_list.h, the rules of the line-up in
// line_up_rules.h.
class ModelRole : public Model {
public:
    // Raised when the list has come, and when somebody has joined it; with "isSecondLook" where the model has
    // asked again by itself.
    static constexpr News CHARACTER_LIST_DATA_READY{"CHARACTER_LIST_DATA_READY"};
    // Raised when a skill has grown, and when the window that celebrates a new realm has closed.
    static constexpr News SKILL_UP_LEVEL_SUCCESS{"SKILL_UP_LEVEL_SUCCESS"},
        ROLE_JJ_UPLEVEL_VIEW_EXIT{"ROLE_JJ_UPLEVEL_VIEW_EXIT"};
    // Raised when the player has put together another line-up, or moved somebody in it, and is done.
    static constexpr News LINE_UP_CHANGED{"LINE_UP_CHANGED"};

    ModelRole();

    // Asks for the list. `answered` follows the server's answer, whatever it is.
    void reqListMercenary(std::function<void()> answered, bool isSecondLook = false);
    // Asks for it only where there is none yet: CHARACTER_LIST_DATA_READY follows, or comes at once.
    void getListMercenary_REQ();
    // Everything that the server says of one partner, or nothing when it refuses; and of another player. Only
    // other screens may ask.
    void lookMercenary_REQ(int64_t id, Answered answered);
    void lookRole_REQ(const Value& roleKey, Answered answered);

    // --- Who is there. Partners live as long as the session and change under their holder's eyes.

    // Everybody whom the player has, in the order in which they joined.
    const std::vector<const Partner*>& listCharacters() const { return characters; }
    // The one with the server's number, or who is that base partner; nullptr when the player doesn't have it.
    const Partner* getCharacter(int64_t id) const;
    const Partner* getCharacterByBaseId(int baseId) const;
    // Those in the line-up.
    std::vector<const Partner*> getPlacedCharacters() const;
    // The highest realm that one of them has reached; nullptr before the first step.
    const Realm* getRealmMax() const;

    // A partner as it was when asked, with the span of its level and how much of it is behind it.
    struct WithExperience : Partner {
        int expTotalOfLevel = 0, expCurrOfLevel = 0;
    };
    // Those in the line-up, or those of the given base partners whom the player has.
    std::vector<WithExperience> getCharacterInEmbattle() const;
    std::vector<WithExperience> getCharacterInEmbattleByBaseId(const std::vector<int>& baseIds) const;

    // --- Shards

    // How many of a partner's shards are in the bag, and whether they make a partner whom the player lacks.
    int getCharacterPieceNum(int baseId) const;
    bool canCompound(int baseId) const;
    // Shards of somebody new have come since the list of shards was last looked at.
    bool hasNewPiece = false;

    // --- What waits for the player

    enum Tip { FillSlot = 1, RaiseQuality, RaiseRealm, RaiseSkill };
    // What can be done for a partner now, in this order.
    std::vector<Tip> getCharacterTipData(int64_t id) const;
    // Works that out anew for everybody, and with it the red point of the partners. Whoever changes resources
    // or the bag calls this before others hear of it, so that they see the new tips.
    void updateCharacterTipData();
    // The red point of the line-up: there is room, or somebody is missing.
    void updateBattleTipData();

    // --- What the player does for them. Each request has its own callback, called once: also when the server
    // refuses, or can't be reached. While one is under way for a partner, another of its kind isn't sent and
    // fails at once.

    // Fills one slot with what the bag holds, or all that can be filled; some are made for it.
    void equipOne_REQ(int64_t id, int gear, Done done = {});
    void equipAuto_REQ(int64_t id, Done done = {});
    // Raises quality: ROLE_EQUIP_CHANGE follows with "qualityUp", and with "quality", "combat" and what they
    // were before as "qualityOld", "combatOld".
    void upQuality_REQ(int64_t id, Done done = {});
    // Raises a skill by a level each time: SKILL_UP_LEVEL_SUCCESS follows with "skillKey" and its new
    // "level".
    void uplevelSkill_REQ(int64_t skill, int64_t id);
    // Makes a base partner from his shards.
    void compoundCharacter_REQ(int baseId, Done done = {});
    // Raises the realm, and tells from where to where. Nothing when it didn't succeed.
    struct RealmStep {
        int64_t id = 0;
        int before = 0, after = 0, combatBefore = 0, combatAfter = 0;
    };
    void upJingjie_REQ(int64_t id, std::function<void(const std::optional<RealmStep>& step)> done);

    // --- The line-up

    // Moves a partner to a place, 0 taking it out; who stood there gets its old place. That shows at once,
    // and REQ_EMBATTLE_BACK follows when the server agrees. When it refuses or says nothing, everybody is
    // back where he stood. `answered` hears afterwards which of the two it was.
    void upEmbattle_REQ(int64_t id, int place, std::function<void(bool moved)> answered = {});

    // --- What the server tells by itself

    void onCharacterPropertyChange(const Value& push);
    void onExpChange(const Value& push);
    void onEquipChange(const Value& push);
    void onCharacterNewNotify(const Value& push);

private:
    // One of those who are there, to write into.
    Partner* find(int64_t id);
    void catchUp() override;
    void add(const Value& record);
    void takeList(const Value& records, bool isSecondLook);
    void showPlaces();

    // Everybody who was ever there, by the server's number; the list holds those who are.
    std::map<int64_t, Partner> known;
    std::vector<const Partner*> characters;
    // The list has come. What is told before is in it.
    bool isListed = false;
    LineUpMoves moves;
    std::map<int64_t, std::vector<Tip>> tips;
};
