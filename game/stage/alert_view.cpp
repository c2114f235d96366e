/*
 * Tells the player things in three ways. Boxes go to the system layer, where showBox() first
 * closes those with the same text. Short messages go to the stage, share the text of the latest
 * one through the session's CurrentMessage, and push earlier ones upwards. Notices are handed to a
 * single Marquee, which is made when first needed.
 */
#include "game/stage/alert_view.h"

#include "engine/engine.h"
#include "engine/scene/color_layer.h"
#include "engine/scene/label.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text.h"
#include "game/stage/marquee.h"
#include "game/stage/views_manager.h"

// Where the buttons stand in the layout, with one and with two of them.
static constexpr Vec2 CONFIRM_ALONE{155, 31}, CONFIRM_BESIDE_CANCEL{252, 31};

static constexpr float LETTER_SIZE = 24;
static constexpr Color LETTER_STROKE{17, 17, 14, 255};
static constexpr Size MESSAGE_BACKING{512, 64};
static constexpr float MARGIN = 30, RISE = 100;
static constexpr double MESSAGE_STAYS = 2;

AlertView::AlertView(Value config) : BaseView(moduleName, std::move(config)) {
    Size screen = engine().stage.getSize();
    Node* blocker = add<Node>();
    blocker->setSize(screen);
    // No handlers are needed to take the touches and keep them from what lies below.
    blocker->listenToTouches({});

    loadSheet("alert0");
    loadLayout("alert");
    // The box stands in the middle of the screen, and the blocker covers all of it.
    blocker->setPosition(-getPosition().x, -getPosition().y);

    setHandle("btnConfirm", [this] {
        events.trigger(ALERT_EVENT_CONFIRM);
        close();
    });
    setHandle("btnCancel", [this] {
        events.trigger(ALERT_EVENT_CANCEL);
        close();
    });
    // this->config is the member; the parameter of the same name has already been moved into the
    // base.
    getWidget<Text>("labelMsg").setText(this->config["txt"].text());

    bool two = this->config["hasTwoButton"].isYes();
    getWidget("btnConfirm").setPosition(two ? CONFIRM_BESIDE_CANCEL : CONFIRM_ALONE);
    getWidget("btnCancel").setVisible(two);
}

// Takes away the boxes with that text, or all.
static void closeBoxes(const std::string* txt) {
    // Closing a box changes the layer's children, so the loop goes over a copy, which also keeps
    // each node alive until it ends. The layer holds other nodes too, such as the marquee, and the
    // cast passes over them.
    const auto children = viewsManager().getSystemLayer().getChildren();
    const std::vector<std::shared_ptr<Node>> nodes(children.begin(), children.end());
    for (auto& node : nodes)
        if (auto* box = dynamic_cast<AlertView*>(node.get()); box && (!txt || box->config["txt"] == *txt))
            box->close();
}

void AlertView::closeAll() {
    closeBoxes(nullptr);
}

static AlertView* showBox(const std::string& txt, bool hasTwoButton) {
    // Must come before the new box is added, or that one would be closed as well.
    closeBoxes(&txt);
    auto box = std::make_shared<AlertView>(Record{{"txt", txt}, {"hasTwoButton", hasTwoButton}});
    viewsManager().addToSystem(box);
    return box.get();
}

AlertView* AlertView::alert(const std::string& txt) {
    return showBox(txt, false);
}
AlertView* AlertView::confirm(const std::string& txt) {
    return showBox(txt, true);
}

// --- Short messages

// The message that was started last, until any message ends or leaves the stage with its scene.
struct CurrentMessage {
    std::string text;
};

// Rises to the middle of the screen, rests, and rises away.
static void riseAndFade(Node& node) {
    const Size screen = engine().stage.getSize();
    const Vec2 middle{screen.width / 2, screen.height / 2};
    node.setPosition(middle - Vec2{0, RISE});
    node.setOpacity(0);
    node.run(sequence(eased(ease::in(0.25f), together(moveTo(0.5, middle), fadeIn(0.5))), delay(1),
                      eased(ease::out(0.25f), together(moveTo(0.5, middle + Vec2{0, RISE}), fadeOut(0.5)))));
}

// A line on its backing. It may also end early, with its scene.
class Message : public Node {
public:
    Message(const std::string& text, const TextStyle& style) {
        auto* backing = add<Sprite>("#alert/buzhen-tu-dikuang1.png");
        auto* line = backing->add<Label>(text, style);
        // The backing grows only for long lines: a text 400 wide needs 460 and keeps 512, one of
        // 500 gets 560.
        const Size size{std::max(MESSAGE_BACKING.width, line->getSize().width + 2 * MARGIN),
                        MESSAGE_BACKING.height};
        backing->setSize(size);
        line->setPosition(size.width / 2, size.height / 2);
        // The backing rises while makeRoom() moves the message around it, so the two movements add
        // up instead of competing for one position.
        riseAndFade(*backing);
        run(sequence(delay(MESSAGE_STAYS), removeSelf()));
    }
    // Another one comes to where this one stands.
    void makeRoom() { run(moveBy(0.2, {0, MESSAGE_BACKING.height})); }

protected:
    // Clears the text whichever message ends, so a newer one that still shows may then be
    // repeated.
    void onExit() override { session().get<CurrentMessage>().text.clear(); }
    void onCleanup() override { engine().pictures.unloadSheet("ui/alert0"); }
};

static TextStyle letters(Color color) {
    return {.size = LETTER_SIZE, .color = color, .outline = LETTER_STROKE, .outlineWidth = 1};
}

// Passes over an empty text, the text started last, and anything said before there is a scene.
void AlertView::showMessage(const std::string& msg, Color color) {
    auto& current = session().get<CurrentMessage>();
    if (msg.empty() || msg == current.text || viewsManager().getCurrentSceneName().empty()) return;
    current.text = msg;
    // The sheet has to be loaded before the Message is made, whose backing is a picture from it.
    engine().pictures.loadSheet("ui/alert0");
    auto message = std::make_shared<Message>(msg, letters(color));
    viewsManager().addToStage(message);
    // The new message is already among these children, so it is left out; each earlier one moves
    // up by 64, the height of a backing.
    for (auto& other : message->getParent()->getChildren())
        if (auto* earlier = dynamic_cast<Message*>(other.get()); earlier && other != message)
            earlier->makeRoom();
}

// Leaves CurrentMessage alone and makes no room, so lines shown at the same moment overlap.
void AlertView::showPropertyChange(const std::string& msg, Color color) {
    auto line = std::make_shared<Label>(msg, letters(color));
    riseAndFade(*line);
    line->run(sequence(delay(MESSAGE_STAYS), removeSelf()));
    viewsManager().addToStage(line);
}

void AlertView::doMarquee(const std::string& msg, Color color) {
    Node& home = viewsManager().getSystemLayer();
    auto* marquee = home.find<Marquee>(Marquee::NAME);
    if (!marquee) marquee = home.add<Marquee>();
    marquee->show(msg, color);
}
