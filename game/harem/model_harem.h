#pragma once

#include "game/harem/girl.h"
#include "game/link/model.h"

#include <optional>
#include <set>
#include <vector>

// Asks for the areas where a companion would come along, when the player enters her home: the exploration
// offers it.
struct WayOut {
    std::function<void()> ask;
};

// The companions at home: who is there, how near they are to the player, what they ask for and who guards
// them. Challenges between players' homes are ModelCapture's.
class ModelHarem : public Model {
public:
    // Raised when somebody can be unlocked now.
    static constexpr News GIRL_UNLOCKABLE{"GIRL_UNLOCKABLE"};
    // Raised when the list has come, and when a question game has begun.
    static constexpr News REQHAREMDATABACK{"REQHAREMDATABACK"}, PROBLEMDATABACK{"PROBLEMDATABACK"};
    // Raised with somebody's "beautyKey": she was unlocked, or her request has ended.
    static constexpr News UNLOCKEDGIRL{"UNLOCKEDGIRL"}, HAREM_TASK_HIDE{"HAREM_TASK_HIDE"};

    ModelHarem();

    // Everybody, those who are unlocked first. Each answer to 10.0 replaces the list, so views keep keys.
    const std::vector<Girl>& getGirls() const { return girls; }
    // The one of that key; nullptr when there is none.
    const Girl* getGirl(int beautyKey) const;
    // The same for whoever shows her already: she is a stranger when the server has forgotten her.
    const Girl& girlAt(int beautyKey) const;
    // Who waits for a deed of the player; nullptr when nobody does.
    const Girl* getTaskGirl() const;
    // Whose home the player has last entered: who is to come along into the wilds. At first whom he met
    // first.
    int curGirlId = 0;

    // Asks for the list: REQHAREMDATABACK follows.
    void reqHaremData();
    // UNLOCKEDGIRL follows.
    void reqUnlockGril(int beautyKey, Done done = {});
    // Gives her so many of that item. What that makes of them comes by push.
    void reqAddIntymacy(int beautyKey, int item, int count, Done done = {});
    // Spends an evening with her, which brings stamina; nothing when it isn't to be. The text is empty when it
    // brings none, and when the answer was lost and the evening his all the same: then nobody tells.
    using Evening = std::function<void(const Value& stamina)>;
    void reqIntimateScene(int beautyKey, Evening done);

    // --- The question game

    // How many games may still be bought, and whether the next one costs nothing: it was paid for and isn't
    // over.
    int ticketLimits = 0;
    bool isGamePaid = false;
    // Begins one, or goes on with that: the numbers of the questions that are left, and how many sweets
    // settle one. Nothing when it can't be. PROBLEMDATABACK tells everybody else.
    struct Questions {
        std::vector<int> topics;
        int bribes = 0;
    };
    void reqProblemData(std::function<void(const std::optional<Questions>& questions)> begun);
    // A game that was paid for and hasn't begun: its questions came when the player had left.
    std::optional<Questions> waitingGame;
    // Tells how many were answered right, and how many of them with sweets.
    void answerQuestion(int rights, int supers, Done done = {});
    // After a game without a fault the reward is multiplied: what stands on the three cards, and on the one
    // that the player will turn. No cards when there are none.
    struct Cards {
        std::vector<double> doubles;
        double selected = 0;
    };
    void reqTurnCard(int beautyKey, std::function<void(const Cards& cards)> drawn);

    // --- Requests: SHOW_MAINSCENE_TASKUI follows, and HAREM_TASK_HIDE when one has ended.

    void reqHaremTask(int beautyKey, Done done = {});
    void reqUpHaremTask(int beautyKey, Done done = {});

    // --- Who guards her

    // Partners who guard nobody else.
    bool isFreeFor(int beautyKey, int64_t partner) const;
    // Moves a partner to a place, 0 taking him away; who stood there gets his old place.
    void changeEmbattle_REQ(int beautyKey, int64_t partner, int position, Done done);

    // --- What the server tells by itself

    void updateLockGirlStatus(int beautyKey);
    void updateIntimacyValue(const Value& push);
    // Tells whether that has fulfilled a request.
    bool updateGirlTask(const Value& change);

    // Says whether something waits here.
    void updateRed();
    // Whether an evening with her can begin now.
    bool isEveningOpen(const Girl& girl) const;

private:
    Girl* find(int beautyKey);
    void take(const Value& answer);
    void catchUp() override { reqHaremData(); }
    void placeGuard(Girl& girl, int64_t partner, int position);

    std::vector<Girl> girls;
    bool isListed = false;
    // Partners who guard somebody.
    std::set<int64_t> guards;
};
