#pragma once

#include "game/battle/fight_pre_loader.h"
#include "game/battle/fights.h"
#include "game/battle/script.h"
#include "game/link/model.h"

#include <map>
#include <memory>
#include <vector>

class FightView;
class DailyScore;
class ModelFight;

// Leads a battle from the server's report back to where the player was: loading, playing one action after the
// other, the result, and the news of its end.
class FightController : public Model {
public:
    FightController();

    void request(FightRequest request);
    // Plays a report of the server. While another battle runs it is dropped.
    void startFight(const Value& push);
    // The scene stands, and the loading door closes over it: loads what the battle shows, and opens it.
    Script preLoad();
    // Ends the playing and shows the result.
    void onParseEnd();

private:
    struct Asked : FightRequest {
        explicit Asked(FightRequest request) : FightRequest(std::move(request)) {}
        // Nobody waits for its answer any more. Its battle may come all the same.
        bool isLost = false;
    };
    // A battle from its report to the news of its end.
    struct Battle {
        Battle(std::shared_ptr<const Asked> request, Value push, bool isDropped)
            : request(std::move(request)), push(std::move(push)), isDropped(isDropped) {}
        // Nothing when nobody here has asked for it.
        std::shared_ptr<const Asked> request;
        Value push;
        bool isDropped;
    };
    bool isAwaited(int cause) const;
    // Whoever has challenged somebody sees it until the battle begins, or until there will be none.
    void showComing();
    void answered(const std::shared_ptr<Asked>& asked, const Value& answer);
    void giveUp(const std::shared_ptr<Asked>& asked);
    void endUnseen(const std::shared_ptr<Asked>& asked);
    std::shared_ptr<const Asked> takeRequest(const Value& push);
    void tellEnd(const Battle& battle);
    void lookAgain(int cause);
    void catchUp() override;
    template <class F>
    void attempt(const char* what, F&& step);
    void openView();
    // Plays the whole report.
    Script parseBouts();
    void leave();
    void tellEnds();

    ModelFight& fight;
    DailyScore& score;
    FightPreLoader preLoader;
    Weak<FightView> fightView;
    // Those whose report hasn't come yet.
    std::vector<std::shared_ptr<Asked>> requests;
    Weak<Node> coming;
    // How the room that fights for a cause asks for its data.
    std::map<int, std::function<void()>> rooms;
    // The battle that runs, and those that were dropped meanwhile: nobody hears of them before it is over.
    std::vector<Battle> battles;
    bool isLeaving = false;
};
