#pragma once

#include "engine/widgets/scroll_view.h"
#include "engine/widgets/text.h"
#include "game/stage/base_view.h"

// The operator's notice page after the login. Its text is shown here; a button opens the page itself in the
// browser. Closing it takes the login on, whether the page came or not.
class PTWebview : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.webview.PTWebview";
    // Takes "url".
    explicit PTWebview(Value config);

private:
    void showPage(const std::string& html);
    void onClosed();

    ScrollView* page;
    Text* title;
    // Beckons as long as there is more below.
    Sprite* more;
};
