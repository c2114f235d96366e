#include "game/common/consumption_tips.h"

#include "engine/scene/rich_text.h"

static constexpr float LETTERS = 26, ICON = 38, LINE_SPACE = 12;

ConsumptionTips::Piece::Piece(const Price& price, std::string_view color)
    : text(shortNumber(price.amount)), picture(price.getIcon()), color(HEX2RGB(color)) {
    // Nobody is asked for an amount of he doesn't know what.
    if (picture.empty()) text += price.getName();
}

ConsumptionTips* ConsumptionTips::ask(const Question& question, std::function<void()> confirmed) {
    auto view = std::make_shared<ConsumptionTips>(question, std::move(confirmed));
    openOverMask(view, {.popup = true});
    return view.get();
}

ConsumptionTips* ConsumptionTips::ask(const Wording& wording, std::function<void()> confirmed) {
    const Question asked = wording();
    return ask(asked, [=, confirmed = std::move(confirmed)] {
        const Question now = wording();
        if (now == asked) return confirmed();
        if (!now.empty()) ask(wording, confirmed);
    });
}

ConsumptionTips::ConsumptionTips(const Question& question, std::function<void()> confirmed)
    : BaseView(moduleName) {
    loadLayout("consumptionTips");
    Widget& room = getWidget("question");
    auto* line = room.add<RichText>(TextStyle{.size = LETTERS,
                                              .outlineWidth = 2,
                                              .wrapWidth = room.getSize().width,
                                              .lineSpace = LINE_SPACE,
                                              .align = TextStyle::Align::Center});
    for (const Piece& piece : question) {
        if (!piece.picture.empty()) line->addPicture(piece.picture, {}, ICON);
        line->addText(piece.text, piece.color);
    }
    line->setAnchor(0.5f, 0.5f);
    line->setPosition(room.getSize().width / 2, room.getSize().height / 2);

    setHandle("btnCancel", [this] { close(); });
    setHandle("btnConfirm", [this, confirmed = std::move(confirmed)]() mutable {
        // A second tap finds nothing to confirm.
        if (auto callback = std::exchange(confirmed, {})) callback();
        close();
    });
}
