/*
 * Shows a notice as a window of text widgets. The constructor builds the frame, the scroll view
 * and both buttons, then asks for the page, so the window can be used before any answer is there.
 * The answer, or a fixed message in its place, goes to showPage, which stacks the blocks from
 * readPageText in the scroll view. Closing raises an event through the host.
 */
#include "game/account/pt_webview.h"

#include "engine/engine.h"
#include "engine/host/host.h"
#include "engine/net/http.h"
#include "engine/widgets/button.h"
#include "game/account/page_text.h"
#include "game/session/config.h"
#include "game/stage/alert_view.h"

#include <algorithm>

// The page has the screen's shape, and leaves that much of its height free.
static constexpr float FREE_HEIGHT = 120;
static constexpr float TITLE_HEIGHT = 60, FOOT_HEIGHT = 84, MARGIN = 44;
static constexpr Vec2 CLOSE_OVERHANG{25, 25};
static constexpr Color INK{74, 56, 38, 255}, CINNABAR{150, 56, 30, 255}, CREAM{255, 227, 160, 255};

static std::shared_ptr<Text> inkText(const std::string& text, float size, Color color, float width = 0) {
    auto made = std::make_shared<Text>(text, TextStyle{.size = size, .lineSpace = 8});
    made->setColor(color);
    if (width > 0) made->setSize({width, 0});
    return made;
}

PTWebview::PTWebview(Value given) : BaseView(moduleName, std::move(given)) {
    const Size screen = engine().stage.getSize();
    // Taller screens have bands above and below.
    const float seen = std::min<float>(screen.height, CONFIG_SCREEN_ORIGINAL_HEIGHT),
                height = seen - FREE_HEIGHT;
    // Scales the width by the same factor as the height: 750 wide with 1200 seen gives a height of
    // 1080 and a width of 750 * 1080 / 1200 = 675.
    const Size size{screen.width * height / seen, height};
    setSize(size);

    auto* paper = add<Widget>("#common/window_paper.png");
    paper->setAnchor(0, 0);
    paper->setSize(size);
    auto heading = inkText("公告", 32, CREAM);
    // title is a bare pointer, and the local shared_ptr ends with the constructor: the widget
    // depends on addChild below to live on.
    title = heading.get();
    title->setAnchor(0.5f, 0.5f);
    title->setPosition(size.width / 2, size.height - TITLE_HEIGHT / 2);
    addChild(heading);

    page = add<ScrollView>();
    page->setAnchor(0, 0);
    page->setPosition(MARGIN, FOOT_HEIGHT);
    page->setSize({size.width - 2 * MARGIN, size.height - TITLE_HEIGHT - FOOT_HEIGHT - 14});

    more = add<Sprite>("#common/arrow.png");
    more->setRotation(90);
    more->setPosition(size.width - MARGIN, FOOT_HEIGHT + 10);
    more->run(forever(sequence(moveBy(0.6, {0, -8}), moveBy(0.6, {0, 8}))));
    more->setVisible(false);
    // The arrow goes shortly before the very end, at 97 percent, and comes back when the player
    // scrolls up.
    page->setScrollHandler([this] {
        constexpr float NEAR_THE_END = 97;
        more->setVisible(page->getPercent().y < NEAR_THE_END);
    });

    auto* browser = add<Button>("#common/button_jade.png", "在浏览器中打开");
    browser->setName("btnBrowser");
    browser->setAnchor(0.5f, 0.5f);
    browser->setSize({250, 60});
    browser->setPosition(size.width / 2, FOOT_HEIGHT / 2 + 2);
    const std::string url = config["url"].text();
    addWidgetTouchEventListener(*browser, [url] {
        if (!engine().host->openWebPage(url)) AlertView::showMessage("浏览器打不开~");
    });

    auto* closing = add<Button>("img/webview/webview_btn_close.png");
    closing->setName("btnClose");
    closing->setAnchor(0, 0);
    closing->setPosition(size.width - CLOSE_OVERHANG.x, size.height - CLOSE_OVERHANG.y);
    addWidgetTouchEventListener(*closing, [this] { onClosed(); });

    // The callback uses this, so lifetime() goes along with the request to bind it to the view. A
    // failure is passed on as a small page too, and takes the same way through showPage.
    engine().http->get(url, lifetime(), [this](const HttpAnswer& answer) {
        showPage(answer.ok() ? answer.body : "<p>公告暂时打不开，关闭后可以继续登录。</p>");
    });
}

void PTWebview::showPage(const std::string& html) {
    const float width = page->getSize().width;
    std::vector<std::shared_ptr<Text>> lines;
    // Two passes are needed: lines are placed from the top down in coordinates that count upwards,
    // so the whole height has to be known before the first is placed.
    float height = 0;
    for (const PageBlock& block : readPageText(html)) {
        if (block.kind == PageBlock::Title) {
            title->setText(block.text);
            continue;
        }
        const bool heading = block.kind == PageBlock::Heading, item = block.kind == PageBlock::Item;
        lines.push_back(inkText((item ? "· " : "") + block.text, heading ? 27 : 23, heading ? CINNABAR : INK,
                                width - 20));
        // These sums must match the gaps in the loop below: 16 above and 6 below a heading make
        // 22, 4 and 6 around other text make 10. Changing only one side shifts the text against
        // its content.
        height += lines.back()->getSize().height + (heading ? 22 : 10);
    }
    page->setContentSize({width, height});
    // Read back from the content rather than taken from height, so that the first line hangs from
    // the top that the scroll view really has.
    float top = page->getContent().getSize().height;
    for (auto& line : lines) {
        // The block's kind isn't kept with the line, so the font size tells it: 27 for headings,
        // 23 for the rest. New sizes must stay on their sides of 25.
        const bool heading = line->getStyle().size > 25;
        top -= heading ? 16 : 4;
        line->setAnchor(0, 1);
        line->setPosition(10, top);
        top -= line->getSize().height + 6;
        page->getContent().addChild(line);
    }
    more->setVisible(height > page->getSize().height);
}

void PTWebview::onClosed() {
    close();
    engine().host->raise("globalOnMainSceneNoticeClosed");
}
