#pragma once

#include "engine/base/value.h"

#include <string>
#include <vector>

// A partner as the tables describe it, whether the player has it or not; or an NPC, who looks alike.
struct BasePartner {
    int id = 0;
    std::string name;
    int stars = 0, quality = 0;
    // An NPC has none.
    enum Type { Defence = 1, Attack, Support };
    int type = 0;
    // Metal, wood, water, fire, earth: 1 to 5.
    int category = 0;
    // The skeleton, and the files in res/head/.
    std::string anim, icon, half;
    // The whole row, for cells that show any thing (PropItem).
    Value row;
};

// One thing that a step costs: an amount of a resource (type 1) or of an item (type 2).
struct Cost {
    int type = 0, id = 0, num = 0;
};

// A realm that partners of a star count can reach, and what it takes to get there.
struct Realm {
    int fKey = 0, sKey = 0;
    std::string name;
    int level = 0;
    std::vector<Cost> needs;
    // So many of the partner's own shards as well.
    int needScraps = 0;
    int nextKey = 0;
    // Files in res/icon/; the first realm has none.
    std::string icon, iconName;
};

// What one partner gains on reaching a realm: "1:80#2:18" by property, and on some a talent, in words.
struct RealmGrowth {
    int baseId = 0, reamIndex = 0;
    std::string additions, unlockDetails;
};

// The six pieces that lift a partner from one quality to the next, by rising id.
struct QualityGear {
    int baseId = 0, quality = 0;
    std::vector<int> equips;
    std::string additions;
    int nextQuality = 0;
};

// The item from which a partner is made.
struct Shard {
    int id = 0, peopleId = 0, needCount = 0;
};

// What raising a skill by one level takes.
struct SkillStep {
    Cost cost;
    int heroLevel = 0, teamLevel = 0;
};

// What one partner gains from standing in the line-up with others: "2:7:1" is property, amount, in percent.
struct Bond {
    int id = 0, owerKey = 0;
    std::vector<int> otherKeys;
    std::string jointName, additions;
};

// What the data tables say of partners, by index. Rows stay where they are as long as the session.
namespace PartnerTables {

// The partner of that id, or the NPC. An unknown one has the id 0 and no name.
const BasePartner& getCharacterData(int baseId);
// Every partner there is, by rising id.
const std::vector<const BasePartner*>& listBaseCharacters();

// nullptr for a partner that can't be made from shards.
const Shard* getCharacterPieceDic(int baseId);
const QualityGear* getCharacterQualityInfo(int baseId, int quality);
// Those of the qualities 1 to 10.
std::vector<const QualityGear*> getCharacterQualityInfo(int baseId);
// The frame around a partner of quality 1 to 11: 1 for a list cell, 2 square, 3 a long bar. Empty for others.
std::string getQualityImg(int quality, int shape);

// The realm itself, and the one that follows it, or nullptr.
const Realm* getCharacterJJBaseInfo(int realm, int stars);
const Realm* getCharacterJJBaseInfoNext(int realm, int stars);
// What a partner gained on reaching a realm, what the next one brings, the next talent on the way, and all
// talents. The order of realms is the same for every star count.
const RealmGrowth* getCharacterJJInfo(int baseId, int realm);
const RealmGrowth* getCharacterJJNextInfo(int baseId, int realm);
const RealmGrowth* getCharacterJJNextUnlockInfo(int baseId, int realm);
std::vector<const RealmGrowth*> getCharacterJJUnlockInfo(int baseId);

// What lifts a skill of a type (1 common, 2 power, 3 passive) from that level to the next, for a partner of
// so many stars; nullptr at its top.
const SkillStep* getUplevelConfig(int skillType, int level, int stars);
// The same for a skill as partners have it.
const SkillStep* getSkillStep(int fatherKey, int level, int stars);

// The total experience at which a level ends, for a partner of so many stars; nullptr when there is no such
// level.
const int* getLevelEnd(int level, int stars);

// The bonds that a partner owns.
const std::vector<Bond>& getBonds(int baseId);

} // namespace PartnerTables
