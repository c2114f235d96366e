#pragma once

#include "game/common/person.h"
#include "game/link/model.h"

#include <optional>
#include <string>
#include <vector>

// What somebody is in the sect. Unknown as long as a change of it wasn't answered.
enum class Office { Unknown, Leader, Deputy, Member };
inline bool isOfficer(Office office) {
    return office == Office::Leader || office == Office::Deputy;
}

// The player's own sect, and what he is in it.
struct Sect {
    int64_t key = 0;
    std::string name, leader;
    // What everybody reads, and what only members do.
    std::string notice, internals;
    int level = 1;
    // All experience that it has ever gained.
    double exps = 0;
    int members = 0;
    // Who may join: from which level on, and whether an officer has to agree.
    int enterLimit = 1;
    bool needsReview = false;
    Office office = Office::Member;
    // The player's contribution, which its shop takes.
    double exploit = 0;

    bool operator==(const Sect&) const = default;
    bool isOfficer() const { return ::isOfficer(office); }
    // How many it may have, which is also how many chests each of its bosses leaves.
    int getMemberCap() const;
    // How far it is within its level.
    struct Progress {
        double done = 0, needed = 1;
    };
    Progress getProgress() const;
};

// A sect as lists show it.
struct SectEntry {
    int64_t key = 0;
    std::string name, leader, notice;
    int level = 1, members = 0, enterLimit = 1;
    double exps = 0;
    // The player waits for its answer.
    bool hasApplied = false;

    bool operator==(const SectEntry&) const = default;
    // "12/30".
    std::string getMembers() const;
};

struct SectMember {
    int64_t key = 0;
    Person person;
    double combat = 0, dedication = 0;
    Office office = Office::Member;
    Value formations;

    bool operator==(const SectMember&) const = default;
};

// Somebody who wants to join.
struct Applicant {
    int64_t applyKey = 0;
    Person person;
    double combat = 0;

    bool operator==(const Applicant&) const = default;
};

// What an officer writes for the sect.
enum class SectText { Notice = 1, Internals, Name };

// The sect that the player belongs to: how he gets into one and out of it, who else is there, and what its
// officers may do. Lists are in the order in which the player reads them. What the sect does together every
// day have models of their own: ModelSacrifice and ModelGuildBoss.
class ModelGuild : public Model {
public:
    // Raised when the player has got into a sect by what he has done here, and when he has left it. Whoever
    // is taken in while he does something else goes on with that.
    static constexpr News JOINED{"JOINED"}, LEFT{"LEFT"};
    // Raised when nothing of the sect is known any more, because he has left or was sent away. Its screens
    // close with GUILD_EXIT_GUILD.
    static constexpr News GONE{"GONE"};
    // Raised when the sect, its members or who wants to join has changed, and when the list of all sects has
    // come, with "isSearch" for those that were looked for.
    static constexpr News GUILD_DATA_BACK{"GUILD_DATA_BACK"}, GUILD_UPDATE_MEMBER{"GUILD_UPDATE_MEMBER"},
        GUILD_APPLYLIST_BACK{"GUILD_APPLYLIST_BACK"}, GUILD_REFERSH_GUILDLIST{"GUILD_REFERSH_GUILDLIST"};
    // Raised when members have brought it experience: they have made an offering, or a boss has fallen.
    static constexpr News GREW{"GREW"};
    // Raised when the player waits for a sect's answer, and when there are more news of the sect.
    static constexpr News GUILD_APPLY_BACK{"GUILD_APPLY_BACK"}, GUILD_DYMICINFO{"GUILD_DYMICINFO"};

    // --- The player's sect

    // Asks for it, and an officer also for those who want to join: when something is new, GUILD_DATA_BACK and
    // GUILD_APPLYLIST_BACK follow.
    void reqGuildData();
    // Nothing until the server has described it.
    const Sect* getSect() const { return sect ? &*sect : nullptr; }
    // The sect has grown, or the player's contribution has changed: GUILD_EXPS_CHANGE.
    void updateGuildExp(const Value& change);
    void setExploit(const Value& push);

    // --- Getting in and out

    // JOINED follows.
    void reqCreateData(const std::string& name, const std::string& notice, Done done = {});
    // Those who take somebody in, the strongest first, or those of that name: GUILD_REFERSH_GUILDLIST.
    void reqGuildListData(const std::string& name = {});
    const std::vector<SectEntry>& getSects() const { return sects; }
    const std::vector<SectEntry>& getFound() const { return found; }
    // He is a member at once, or waits for an officer: GUILD_APPLY_BACK.
    void reqApplyGuildData(int64_t sectKey, Done done = {});
    // LEFT follows.
    void reqExitGuildData(Done done = {});
    // The server tells that an officer has agreed, or sent him away.
    void onAgreeGuild();
    void onDeletGuild();

    // --- Who is there

    // When something is new, GUILD_UPDATE_MEMBER follows, and GUILD_DATA_BACK, for he may have another office
    // by now.
    void reqGuildMemberData();
    const std::vector<SectMember>& getMembers() const { return members; }
    // Raises or lowers somebody by one office. While that is in doubt his office is unknown.
    enum class JobChange { Promote = 1, Demote };
    void reqChangeJobData(const SectMember& member, JobChange change, Done done = {});
    void reqClearOutGuildData(const SectMember& member, Done done = {});

    // GUILD_APPLYLIST_BACK follows when somebody has come or gone.
    void reqApplyListData();
    const std::vector<Applicant>& getApplicants() const { return applicants; }
    // Whatever the answer, he has been dealt with.
    void reqHandleApplyData(int64_t applyKey, bool accept);
    bool isDeciding(int64_t applyKey) const;
    // Somebody waits for an officer, and the player is one.
    bool checkGuildRed() const { return sect && sect->isOfficer() && !applicants.empty(); }

    // --- What officers say and set

    // GUILD_DATA_BACK follows.
    void reqChangeNoticeData(SectText which, const std::string& content, Done done = {});
    void reqSetChangeData(bool needsReview, int enterLimit);

    // --- News, as the server writes them, the last one first: GUILD_DYMICINFO follows when there are more.

    void reqGuildDymicData();
    const Value& getNews() const { return news; }

private:
    void describe(const Value& told);
    void enter();
    void getIn();
    void forget();
    void setOffice(int64_t member, Office office);
    void readOffices();
    void catchUp() override;

    std::optional<Sect> sect;
    // He has asked to get into one, and has yet to be led in.
    bool isOnHisWay = false;
    std::vector<SectEntry> sects, found;
    std::vector<SectMember> members;
    std::vector<Applicant> applicants;
    Value news = List();
};
