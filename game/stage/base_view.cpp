/*
 * Carries views on and off the stage. The open functions wrap a view in a Backdrop, or give it a
 * touch-taking ground of its own, and hand the result to viewsManager(). With a Backdrop, it is
 * the Backdrop that the stack holds: it passes on the view's ENTERED event and removes itself
 * shortly after the view's GONE. BaseView itself registers with the guide and looks after sheets
 * and sounds.
 */
#include "game/stage/base_view.h"

#include "engine/engine.h"
#include "engine/scene/color_layer.h"
#include "engine/scene/snapshot.h"
#include "engine/sound/audio.h"
#include "game/stage/guide_manager.h"
#include "game/stage/views_manager.h"

BaseView::BaseView(std::string moduleName, Value given)
    : StackedNode(std::move(moduleName)),
      LayoutOwner(static_cast<Node&>(*this)),
      config(given.isNothing() ? Record() : std::move(given)) {}

void BaseView::onEnter() {
    // Cleanup unloads the sheets, and a view kept by getInstance() may enter again after that.
    reloadSheets();
    session().get<GuideManager>().addInstance(currentModuleName, *this);
    StackedNode::onEnter();
}

void BaseView::onCleanup() {
    StackedNode::onCleanup();
    events.stopListening();
    session().get<GuideManager>().removeInstance(currentModuleName, *this);
    unloadSheets();
    for (const std::string& sound : sounds) engine().audio->unload(sound);
}

// The windows go first, because closeWindows() looks for this view's parent, which is lost once
// the view is removed.
void BaseView::closeWithWindows() {
    closeWindows();
    close();
}

void BaseView::closeWindows() {
    // Windows lie over the backdrop when there is one; a view opened plainly stands in the stack
    // itself.
    auto* backdrop = dynamic_cast<StackedNode*>(getParent());
    viewsManager().closeWindowsOver(backdrop ? *backdrop : *this);
}

// How strongly a view's background is blurred.
static constexpr float BLUR_RADIUS = 5, BLUR_SAMPLES = 2.5f;

static std::shared_ptr<Snapshot> blurredPicture(Node& node, const char* program) {
    auto picture = std::make_shared<Snapshot>(node);
    Size size = picture->getSize();
    picture->setEffect(std::make_shared<Effect>(Effect{program,
                                                       {{"resolution", {size.width, size.height}},
                                                        {"blurRadius", {BLUR_RADIUS}},
                                                        {"sampleNum", {BLUR_SAMPLES}}}}));
    return picture;
}

// --- Opening

// What lies between a view and those below it: it takes every touch, and goes a moment after its view.
class Backdrop : public StackedNode {
public:
    explicit Backdrop(std::shared_ptr<BaseView> shown, bool outsideCloses = false)
        : StackedNode(shown->currentModuleName), view(shown.get()) {
        // Copied once, so a view must set its manners in its constructor; later changes don't
        // reach the backdrop.
        manners = shown->manners;
        setSize(engine().stage.getSize());
        // Judged by where the touch began: a drag from inside the view to the outside doesn't
        // close it.
        listenToTouches({.ended = [this, outsideCloses](const Touch& touch) {
            if (outsideCloses && view && !view->containsPoint(touch.start)) view->close();
        }});
        // When it is heard of, its view is already known to the guide.
        shown->events.bind(ENTERED, [this] { events.trigger(ENTERED); });
        shown->events.bind(GONE, [this] {
            // Whoever enters its module now isn't led back here.
            door = 0;
            after(0.01, [this] {
                viewClosed = true;
                remove();
            });
        });
    }

    // It follows its view.
    void dismiss() override {
        if (view) view->close();
    }

protected:
    void onEnter() override {}
    // viewClosed is set only when the delay after GONE has run, so a backdrop taken down earlier
    // skips the base's cleanup. isCleanup is set either way.
    void onCleanup() override {
        // A backdrop that goes down with its scene is no closed view.
        if (viewClosed) StackedNode::onCleanup();
        isCleanup = true;
    }

private:
    Weak<BaseView> view;
    bool viewClosed = false;
};

void openOverMask(std::shared_ptr<BaseView> view, MaskOptions options) {
    Size screen = engine().stage.getSize();
    auto mask = std::make_shared<Backdrop>(view, options.outsideCloses);
    auto* dark = mask->add<ColorLayer>(Color{0, 0, 0, 255}, screen);
    // Anchored in its middle, so that the view grows from its centre when it pops in.
    view->setAnchor(0.5f, 0.5f);
    view->setPosition(screen.width / 2, screen.height / 2);
    mask->addChild(view);

    if (options.popup && !options.noPopEffect) {
        dark->setOpacity(0);
        dark->run(fadeTo(0.3, options.opacity));
        // A plain pointer will do, as the action runs on the view itself; a shared one would let
        // the view hold itself.
        BaseView* shown = view.get();
        shown->run(sequence(eased(ease::inOut(2.5f), scaleTo(0.2, 1.1f)),
                            eased(ease::inOut(2.5f), scaleTo(0.1, 1)),
                            call([shown] { shown->onEnterEffectEnd(); })));
    } else {
        // Here onEnterEffectEnd() runs before the view is handed to viewsManager(), so an override
        // can't count on being on the stage.
        dark->setOpacity(options.opacity);
        view->onEnterEffectEnd();
    }

    if (options.popup)
        viewsManager().popup(mask);
    else
        viewsManager().addView(mask, false, options.keepShown);
}

void openOverBlur(std::shared_ptr<BaseView> view) {
    auto backdrop = std::make_shared<Backdrop>(view);
    // The picture is taken before the backdrop joins the scene, so the new view isn't in it.
    // Without a scene there is just no picture.
    if (Scene* scene = engine().stage.getScene()) {
        auto picture = blurredPicture(*scene, "gaussian_Blur_x");
        picture->setAnchor(0, 0);
        backdrop->addChild(picture);
    }
    backdrop->addChild(std::move(view));
    viewsManager().addView(backdrop);
}

void openPlain(std::shared_ptr<BaseView> view) {
    // Nobody taps what he doesn't see below. What the view itself holds comes first, also behind its layout.
    constexpr int BELOW_ALL = -100;
    auto* ground = view->add<Node>();
    ground->setOrder(BELOW_ALL);
    ground->listenToTouches({});
    viewsManager().addView(std::move(view));
}

void BaseView::setGaussianBg(Node& source, Size area) {
    // A width of 0, the default, stands for the view's own size.
    if (area.width == 0) area = getSize();
    auto picture = blurredPicture(source, "gaussian_Blur");
    picture->setPosition(area.width / 2, area.height / 2);
    addChild(picture, -1);
}
