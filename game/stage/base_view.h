#pragma once

#include "engine/scene/stage.h"
#include "game/session/session.h"
#include "game/stage/guide_manager.h"
#include "game/stage/layout_owner.h"
#include "game/stage/stacked_node.h"

// The base of every view, window and cell. It loads a layout, finds its widgets by name and gives them
// handlers, and tells the view stack and the guide when it comes and goes. Every class names its module:
//
//     class MailView : public BaseView {
//     public:
//         static constexpr const char* moduleName = "game.views.eMail.EmailMainView";
//         explicit MailView(Value config = {});
//
// It is opened with one of the functions below: createWithMask<MailView>(config, {.opacity = 220, .popup =
// true}).
class BaseView : public StackedNode, public LayoutOwner, public Guided {
public:
    explicit BaseView(std::string moduleName, Value config = {});

    using LayoutOwner::setVisible;
    using Node::setVisible;

    // What the opener handed over: the very same record.
    Value config;

    // Closes the view, and the mask behind it.
    void close() { remove(); }
    // The same for one whose subject is no more: the windows that were opened over it close as well.
    void closeWithWindows();
    // Closes only those, when it goes on without what they are about.
    void closeWindows();
    // True when the node's position lies inside this view.
    bool hitArea(const Node& target) const { return boundingBox().contains(target.getPosition()); }
    // Shows a blurred copy of another node behind everything in this view, centred in an area (its own when
    // none is given).
    void setGaussianBg(Node& source, Size area = {});

    // Called when the view has popped in, or at once when it doesn't.
    virtual void onEnterEffectEnd() {}
    // What the guide points at under that name: by default the widget of the layout.
    Node* guideTarget(std::string_view name) override { return find(name); }
    // By what it tells this view from others of its kind: "config.id".
    Value guideField(std::string_view path) const override {
        return fieldAt(Record{{"config", config}}, path);
    }

protected:
    // That sound ends with this view, whoever plays it.
    void ownSound(std::string name) { sounds.push_back(std::move(name)); }

    void onEnter() override;
    void onCleanup() override;

private:
    std::vector<std::string> sounds;
};

// How a view lies over what is there already.
struct MaskOptions {
    // How dark the mask is, 0 to 255. It takes every touch, also when nobody sees it.
    float opacity = 100;
    // A window over the views, which pops in; otherwise a view in their layer.
    bool popup = false;
    // Leaves the views below in sight. Windows never hide them.
    bool keepShown = false;
    bool noPopEffect = false;
    // A tap beside the view closes it.
    bool outsideCloses = false;
};
// Puts a view onto the stage, centred over a mask.
void openOverMask(std::shared_ptr<BaseView> view, MaskOptions options);
// Puts a view over a blurred picture of the scene as it is now.
void openOverBlur(std::shared_ptr<BaseView> view);
// Puts a view on top of the others, without a mask.
void openPlain(std::shared_ptr<BaseView> view);

template <class V>
V* createWithMask(Value config = {}, MaskOptions options = {}) {
    auto view = std::make_shared<V>(std::move(config));
    openOverMask(view, options);
    return view.get();
}

// The usual window: popup<MailView>(config).
template <class V>
V* popup(Value config = {}) {
    return createWithMask<V>(std::move(config), {.popup = true});
}

template <class V>
V* createWithGaussianBg(Value config = {}) {
    auto view = std::make_shared<V>(std::move(config));
    openOverBlur(view);
    return view.get();
}

template <class V>
V* open(Value config = {}) {
    auto view = std::make_shared<V>(std::move(config));
    openPlain(view);
    return view.get();
}

// A scene with nothing but a new view in it, for the stage.
template <class V>
std::pair<std::shared_ptr<Scene>, V*> createScene(Value config = {}) {
    auto scene = std::make_shared<Scene>();
    V* view = scene->add<V>(std::move(config));
    return {std::move(scene), view};
}

// The one view of a class that is kept between its showings, until the session ends. Only the first call's
// config counts.
template <class V>
std::shared_ptr<V> getInstance(Value config = {}) {
    struct Kept {
        std::shared_ptr<V> view;
    };
    auto& kept = session().get<Kept>();
    if (!kept.view) kept.view = std::make_shared<V>(std::move(config));
    return kept.view;
}
