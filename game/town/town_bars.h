#pragma once

#include "engine/widgets/widget.h"
#include "game/session/rooms.h"

#include <map>

class BaseScene;

// The bars of the town: the resources at the top and the entries at the bottom, which stay above every view
// and show what the module on top needs, and the row of buttons that come and go. Buttons whose room isn't
// there don't show.
class TownBars {
public:
    // Takes the bars out of the scene's layout: it keeps them alive, but they don't show yet.
    explicit TownBars(BaseScene& scene);

    // Hangs both bars over the views.
    void hang();
    // Shows the elements that a module asks for, packed from the right. Nothing happens before the bars hang,
    // or while another scene is on stage.
    void refresh(const std::string& moduleName);
    // Lays out the row of buttons anew: what comes back stands last.
    void refreshOffers();

    // The widget of that name in one of the two bars, or nothing.
    Node* find(std::string_view name) const;

private:
    void refreshResources(const std::vector<int>& shown);
    void refreshEntries(const std::vector<int>& shown);

    std::shared_ptr<Node> resources, entries;
    Node* offers;
    std::vector<Node*> offered;
    // How high the layout stands on a tall screen.
    float layoutFoot;
};
