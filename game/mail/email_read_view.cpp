#include "game/mail/email_read_view.h"

#include "engine/widgets/list_view.h"
#include "game/common/long_text.h"
#include "game/data/table_meta_helper.h"
#include "game/items/prop_item.h"
#include "game/stage/alert_view.h"
#include "game/text/texts.h"

static constexpr TextStyle LETTERS{.size = 24, .outlineWidth = 1, .lineSpace = 6};

EmailReadView* EmailReadView::show(const Mail& mail) {
    auto view = std::make_shared<EmailReadView>(mail);
    openOverMask(view, {.popup = true});
    return view.get();
}

EmailReadView::EmailReadView(const Mail& given) : BaseView(moduleName), mail(given) {
    loadLayout("EmailRead");
    setHandle("btnClose", [this] { close(); });
    setText("labTitle", mail.title);
    setText("labFrom", mail.getSender());
    // Whatever was written is no mark-up.
    auto content = std::make_shared<RichText>(LETTERS);
    content->addText(mail.content, {});
    // Without anything in it the letter has more room.
    setVisible("letter", mail.hasAttach());
    setVisible("longLetter", !mail.hasAttach());
    showLongText(*this, mail.hasAttach() ? "layMessage" : "layLongMessage", content);

    // What a letter brought is on show: it has been read.
    listen(Event::PROSHOWCLOSE, [this] { close(); });
    setVisible("layReward", mail.hasAttach());
    if (!mail.hasAttach()) return;
    setHandle("btnGet", [this] { take(); });
    fillList("listAwardView", sumAwards(mail.attach), [](Cell& cell, const Value& award) {
        auto item = PropItem::ofAward(award);
        cell.addChild(item);
        const Value partner = item->config["peopleId"];
        if (partner.isNothing()) return;
        // The stars of a shard's partner are wider than the shard.
        constexpr float STARS = 144;
        item->setStarNum(TableMetaHelper::getData(DIC_BASE_PARTNER)[partner.text()]["stars"].integer());
        item->setPosition((STARS - PropItem::SIDE) / 2, 0);
        cell.setSize({STARS, cell.getSize().height});
    });
    listen(model<ModelEmail>(), ModelEmail::INBOX_CHANGED, [this] { showAttach(); });
    showAttach();
}

// What it brought may have come without an answer that says so.
void EmailReadView::showAttach() {
    if (const Mail* current = model<ModelEmail>().getMail(mail.id)) mail.received = current->received;
    setVisible("btnGet", !mail.received && !isTaking);
    setVisible("imgReceived", mail.received);
}

void EmailReadView::take() {
    isTaking = true;
    showAttach();
    model<ModelEmail>().receiveAttach_REQ(mail.id, lifetime().guard([this](const Value& answer) {
        // Without an answer nobody knows: the inbox is asked for again, and tells.
        if (!answer.isNothing() && !succeeded(answer)) AlertView::showMessage("抱歉 , 领取失败 , 请重试!");
        isTaking = false;
        showAttach();
    }));
}
