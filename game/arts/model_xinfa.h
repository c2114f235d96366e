#pragma once

#include "game/arts/art.h"
#include "game/items/model_prop.h"
#include "game/link/model.h"

#include <functional>
#include <vector>

// The player's arts, as the server tells them: who carries which, how far they have grown, and from which
// pieces new ones can be made.
class ModelXinfa : public Model {
public:
    ModelXinfa();

    // What it tells, always with "success".
    static constexpr News XIN_FA_ADDED_NOTIFY{"XIN_FA_ADDED_NOTIFY"}, XIN_FA_NEW_NOTIFY{"XIN_FA_NEW_NOTIFY"},
        XIN_FA_INJECT_NOTIFY{"XIN_FA_INJECT_NOTIFY"}, XIN_FA_LEVEL_UP_NOTIFY{"XIN_FA_LEVEL_UP_NOTIFY"},
        XIN_FA_STEP_UP_NOTIFY{"XIN_FA_STEP_UP_NOTIFY"}, XIN_FA_EQUIP_NOTIFY{"XIN_FA_EQUIP_NOTIFY"},
        XIN_FA_UNEQUIP_NOTIFY{"XIN_FA_UNEQUIP_NOTIFY"}, XIN_FA_RECOVER_NOTIFY{"XIN_FA_RECOVER_NOTIFY"};

    // --- What there is. An art is valid until the server tells of new ones: whoever shows one for longer
    // keeps its number.

    const std::vector<Art>& getArts() const { return xinfaInfo; }
    // The one of that number, and the one in a slot; nullptr when there is none.
    const Art* getXinfaInstance(int64_t wakeKey) const;
    const Art* getXinfaInstance(const ArtSlot& slot) const;
    // The frame around a slot: the two of a skill share one.
    static std::string iconBgConfig(const ArtSlot& slot) {
        return "#charactersDetail/huoban_dikuang_xinfa" + std::to_string(slot.getSkillType()) + ".png";
    }

    // The best first: by quality, then by true qi, then by stage.
    std::vector<Art> getXinfaInstanceUsed() const { return listArts(&Art::isUsed); }
    std::vector<Art> getXinfaInstanceUnused() const {
        return listArts([](const Art& art) { return !art.isUsed(); });
    }
    std::vector<Art> getXinfaInstanceCanRecover() const {
        return listArts([](const Art& art) { return !art.isUsed() && art.hasGrown(); });
    }
    // What may go into a slot. Both arts of a skill share one element: that of those that are there already,
    // or 0 as long as there is none. An art that is replaced counts only when it has a neighbour.
    struct Fitting {
        std::vector<Art> arts;
        int five = 0;
    };
    Fitting getFitting(const ArtSlot& slot, bool isChange = false) const;

    // The pieces in the bag: those that make an art first, then the best.
    struct Piece {
        BagItem item;
        Value row;
        int needed = 0;
        bool isEnough() const { return item.num >= needed; }
    };
    std::vector<Piece> getXinfaPiece() const;
    // Says whether a new art can be made.
    void updateRedPointState() const;

    // --- What the player does. Each request tells of its end by its event, with "success", and calls back
    // once: also when the server refuses, or can't be reached.

    void getXinfaInfo_REQ();
    // The server has told which arts there are.
    bool isKnown() const { return isListed; }
    // Makes an art from its pieces: XIN_FA_NEW_NOTIFY. The art comes by push.
    void newXinfa_REQ(int artId, Done done = {});
    // Pours true qi into an art, raises its level or its stage: XIN_FA_INJECT_NOTIFY, XIN_FA_LEVEL_UP_NOTIFY
    // and XIN_FA_STEP_UP_NOTIFY with "wakeKey".
    void injectZQ_REQ(int64_t awakeKey, double vitality, Done done = {});
    void levelup_REQ(int64_t awakeKey, Done done = {});
    void stepup_REQ(int64_t awakeKey, Done done = {});
    // Nobody knows yet whether it has risen a stage.
    bool isStageUnsure(int64_t awakeKey) const { return isUnderWay("24.4", Record{{"awakeKey", awakeKey}}); }
    // Gives an art to a partner, in place of the one that is there, or takes it from him: XIN_FA_EQUIP_NOTIFY
    // and XIN_FA_UNEQUIP_NOTIFY with "ownerKey" and "pos", the first with "wakeKey" as well.
    void equipXinfa_REQ(const ArtSlot& slot, int64_t awakeKey, Done done = {});
    void unEquip_REQ(int64_t awakeKey, int position, Done done = {});
    // Takes the first six of the chosen arts back to their beginning: XIN_FA_RECOVER_NOTIFY.
    void recoverXinfa_REQ(Done done = {});
    // Which those are, by their numbers. The window chooses them.
    std::vector<int64_t> tempXinfaRecover;

    // New arts have come: XIN_FA_ADDED_NOTIFY.
    void addNewXinfaInstance(const Value& awakes);

private:
    std::vector<Art> listArts(const std::function<bool(const Art&)>& isWanted) const;
    Art* find(int64_t wakeKey) { return const_cast<Art*>(getXinfaInstance(wakeKey)); }
    // `succeeds` hears the answer before everybody hears the news, and may add to it.
    using Succeeds = std::function<void(const Value& answer, Value& news)>;
    void ask(const char* service, const Value& fields, News event, const Value& news, Succeeds succeeds,
             Done done);
    void grow(const char* service, const Value& fields, News event, const char* sound, Done done);
    void catchUp() override { getXinfaInfo_REQ(); }

    std::vector<Art> xinfaInfo;
    bool isListed = false;
};
