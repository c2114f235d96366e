#pragma once

#include "game/link/model.h"

#include <optional>
#include <vector>

// Challenges between players' homes: whose companions can be invited away, who is the player's guest, and who
// has invited his own. Every companion has her row of DIC_HAREM ("fatherKey") and her number in her owner's
// home.
class ModelCapture : public Model {
public:
    ModelCapture();

    // Raised when rivals or guests have changed, when the wait for other rivals was told anew, when one
    // of the player's own is back, and when the marks in a home have changed.
    static constexpr News CAPTURE_DATA_BACK{"CAPTURE_DATA_BACK"}, HAREM_CD_BACK{"HAREM_CD_BACK"},
        CAPTURE_TOBEFIGHT_BACK{"CAPTURE_TOBEFIGHT_BACK"}, CAPTURE_SIGN_BACK{"CAPTURE_SIGN_BACK"};

    // Somebody whose owner can be challenged.
    struct Rival {
        std::string playerName;
        double playerCombat = 0;
        int playerLevel = 0;
        int64_t beautyKey = 0;
        int fatherKey = 0;
        // How often the owner has done the same to the player.
        int enemys = 0;

        bool operator==(const Rival&) const = default;
    };
    // Since when somebody is away from home, in milliseconds, and when she goes back, in seconds.
    struct Stay {
        double since = 0;

        bool operator==(const Stay&) const = default;
        double getEnd() const;
        // Rounded up.
        static int toMinutes(double seconds);
        int minutesLeft() const;
    };
    // A guest whom the player has won, and when he last spent an evening with her, in milliseconds.
    struct Guest {
        int64_t beautyKey = 0;
        int fatherKey = 0;
        std::string enemyName;
        int enemyLevel = 0;
        Stay stay;
        double eveningTime = 0;

        bool operator==(const Guest&) const = default;
    };
    // One of the player's own who was invited away, by whom, and when he has brought her back.
    struct Absence {
        std::string secretlyKey;
        int fatherKey = 0;
        std::string complyName;
        Stay stay;
        double rescueTime = 0;
    };
    // What a visitor has left in a home.
    struct Mark {
        std::string noteKey;
        double markTime = 0;
        int markType = 1;
        std::string markName;

        bool operator==(const Mark&) const = default;
    };
    // The home of somebody else in which the player is.
    struct Visit {
        int64_t beautyKey = 0;
        int fatherKey = 0;
        std::string ownerName;
    };

    const std::vector<Rival>& getRivals() const { return rivals; }
    // Those whose time isn't over.
    const std::vector<Guest>& getGuests();
    // From the oldest on.
    const std::vector<Absence>& getLog() const { return log; }
    void takeLog(const Value& records);

    // Asks for all of it, or for other rivals. CAPTURE_DATA_BACK follows when something is new.
    void reqCaptureData();
    void reqUpdateCaptureData(Done done = {});
    // Until when the list of rivals can't be changed for free, by the server's clock in seconds, and whether
    // it can't be changed at all before.
    double coolEnd = 0;
    bool isCooling = false;
    // Ends that: HAREM_CD_BACK follows.
    void reqClearCdTime(Done done = {});

    // Challenges a companion's owner. `won` follows the victory: after the battle, or at once when nobody
    // guards her. `done` hears the server's word before.
    using Won = std::function<void(const Visit& visit, bool wasGuarded)>;
    void reqCaptureFight(const Rival& rival, Won won, Done done = {});
    // An evening with a guest, which brings stamina: see ModelHarem::reqIntimateScene.
    void reqOtherHaremIntimateScene(int64_t beautyKey, std::function<void(const Value& stamina)> done);
    // Whether there was one with her today.
    bool hadEvening(int64_t beautyKey) const;

    // Who has invited that companion of the player away, if she isn't back: of several the one that ends
    // first.
    const Absence* searchBeCaptureGirl(int fatherKey) const;
    // Fights for her return. CAPTURE_TOBEFIGHT_BACK follows when she is back.
    void reqTobeFight(const Absence& absence, Done done = {});

    // The marks in the home that was last asked for, which may be anybody's: CAPTURE_SIGN_BACK follows each
    // change.
    const std::vector<Mark>& getSigns() const { return signs; }
    void reqSignData(int64_t beautyKey);
    void reqCaptureSignFight(int64_t beautyKey, int markType);
    void clearSignData(const std::string& noteKey);

    // Whether there is energy for a challenge, and a guest whom the player hasn't seen yet.
    bool checkJIliRed() const;
    bool checkIntimateSceneRed() const;

private:
    void catchUp() override;
    void takeRivals(const Value& objects);
    void takeCoolTime(const Value& answer);
    void win(const Rival& rival, const Value& answer);
    void release(const std::string& secretlyKey, double rescueTime);

    std::vector<Rival> rivals;
    std::vector<Guest> guests;
    std::vector<Absence> log;
    std::vector<Mark> signs;
    int64_t signsOf = 0;
    // What follows the battle that is about to be played.
    std::function<void()> afterFight;
};
