#pragma once

#include "game/exploration/area.h"
#include "game/link/model.h"

#include <optional>
#include <set>
#include <vector>

// The areas beyond the town: how far each is explored today, and which are open. The server decides what a
// step brings; here it is asked, and the steps that it has granted are counted.
class ModelExporle : public Model {
public:
    ModelExporle();

    // Raised when the areas have been told, and when one begins anew: its number as "baseKey".
    static constexpr News EXPLORE_UPDATE_VIEW{"EXPLORE_UPDATE_VIEW"},
        EXPLORE_RESET_BACK{"EXPLORE_RESET_BACK"};
    // Raised at each step: "baseKey", and "isFight"; and at the end of an area with the same, and "isFirst"
    // when that has opened the next one.
    static constexpr News EXPLORE_EXPLORE_EVENT{"EXPLORE_EXPLORE_EVENT"},
        EXPLORE_OPEN_EVENT{"EXPLORE_OPEN_EVENT"};

    // In the order in which they open. Every answer to 25.0 replaces them, so views keep their ids.
    const std::vector<Area>& getAreas() const { return areas; }
    // Nothing when there is none.
    const Area* getExporleDataById(int id) const;
    // The newest one that is open: behind the last one when all were explored to their end.
    int getTheNewExploreId() const { return completes.empty() ? 1 : *completes.rbegin() + 1; }
    // Whether the player may enter: he is strong enough, and has been through the one before.
    bool isOpen(const Area& area) const;
    // How often an area may begin anew today.
    int getResetsLeft(const Area& area) const;

    // What may happen at a step there. One step in ten has cards.
    ExploreEvent getEvent(int area, ExploreEvent::Kind kind) const;
    ExploreEvent pickEvent(int area) const;
    // The cards that lie on the table: they wait until somebody has turned one, or left them.
    struct Cards {
        ExploreEvent event;
        Value awards;
        // The first one costs nothing.
        bool isFree = true;
    };
    std::optional<Cards> cards;

    // Asks for the areas: EXPLORE_UPDATE_VIEW follows.
    void reqExporleData();
    void reqIntoExporle(int area, Done done);
    // A step in the area that was entered last: what it brings, or what lies on the cards. Nothing when the
    // server refuses or is lost.
    using Found = std::function<void(const Value& awards)>;
    void reqExporle(int area, const ExploreEvent& event, Found found);
    // The same where somebody is in the way. The battle follows, and EXPLORE_EXPLORE_EVENT if it is won.
    void reqFight(int area, ExploreEvent::Kind event, Done accepted);
    // Turns a card: the award on it, or nothing.
    void reqSExporle(Found turned);
    // EXPLORE_RESET_BACK follows.
    void reqExporleReset(int area, Done done = {});

private:
    Area* find(int id);
    void take(const Value& answer);
    void catchUp() override { reqExporleData(); }
    void findOut() override;
    Value nextStep(int area) const;
    void finishStep(const Value& step, bool isFight);
    bool hasEnded(const Value& step) const;

    std::vector<Area> areas;
    // The one that was entered last; 0 for none, or while another is being entered.
    int entered = 0;
    // How often the server has told of them: what it has done before is counted there.
    int timesTold = 0;
    std::set<int> completes;
};
