#pragma once

#include "game/exploration/area_carousel.h"
#include "game/exploration/encounter.h"
#include "game/exploration/talk.h"
#include "game/stage/base_view.h"

class PopCardAward;

// The way into the wilds, with the companion whom the player has visited last: he chooses an area, and walks
// through it step by step, past finds, cards to turn, and those who are in the way.
class HaremExporle : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremExporle";
    explicit HaremExporle(Value config = {});

protected:
    void onCleanup() override;

private:
    enum class Panel { Areas, Way };
    void show(Panel panel);
    void goBack();
    void leaveArea();
    void goOn();

    // --- The areas
    const Area* chosen() const;
    void showAreas();
    void updateView();
    void enter();
    void reset(const Area& area);

    // --- The way through one
    void arrive();
    void showCover(const std::string& picture);
    void step();
    void walk(std::function<void()> arrived);
    void showFind(const Value& award);
    void showCards();
    void onStep(const Value& news);
    void onEnd();

    // --- Who is met there
    void talkTo(const std::string& figure, int speaker, std::function<void()> over);
    void meet(const ExploreEvent& event);
    void endEncounter();

    Panel panel = Panel::Areas;
    AreaCarousel* carousel;
    // Each is there for a while.
    Weak<Encounter> encounter;
    Weak<Talk> talk;
    Weak<PopCardAward> card;
    // On the way to the next step.
    ActionHandle walking;
    // The end of an area, until the player comes back from there.
    Value ended;
};
