/*
 * Shows the letters of one tab, read or unread, and fills the list anew when the inbox changes,
 * another tab is chosen or a minute has passed. refresh() filters the letters of ModelEmail each
 * time. A tap goes through read(), which reports an unread letter as read and hides this window
 * while EmailReadView shows it. Once the answer has come, INBOX_CHANGED moves the letter to the
 * other tab.
 */
#include "game/mail/email_main_view.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "engine/widgets/list_view.h"
#include "game/mail/email_read_view.h"

#include <algorithm>

static constexpr const char* RING = "res/sound/normalSound/shoujianxiangyouyoujian.mp3";

EmailMainView::EmailMainView(Value given) : BaseView(moduleName, std::move(given)) {
    manners.opensSilently = true;
    ownSound(RING);
    loadLayout("EmailMain");
    setHandle("btnClose", [this] { close(); });
    // How far a finger that opens a letter may move.
    getWidget<ListView>("meilListView").setTapDistance(17);
    auto& model = ::model<ModelEmail>();
    tabs.set(*this, {"btn_tab_1", "btn_tab_2"}, [this](int) {
        refresh();
        getWidget<ListView>("meilListView").scrollTo(0);
    });
    listen(model, ModelEmail::INBOX_CHANGED, [this] { refresh(); });
    // Comes after listen(): with the inbox already at hand the model raises INBOX_CHANGED at once,
    // and this window would miss it.
    model.openEmail_REQ();
    // They grow older.
    constexpr double MINUTE = 60;
    every(MINUTE, [this] { refresh(); });
}

// A letter that came read has lit the red point all the same.
void EmailMainView::onCleanup() {
    BaseView::onCleanup();
    // Unless the inbox is known, the reset would send a request for it just as the window closes.
    if (model<ModelEmail>().isKnown()) model<ModelEmail>().resetEmailRedPoint_REQ();
}

void EmailMainView::refresh() {
    const auto& model = ::model<ModelEmail>();
    const auto& inbox = model.getInbox();
    std::vector<Mail> mails;
    std::ranges::copy_if(
        inbox, std::back_inserter(mails),
        [=, isRead = tabs.getChosen() == Read](auto& mail) { return mail.haveRead == isRead; });
    const auto unread = std::ranges::count(inbox, false, &Mail::haveRead);
    setVisible("layTipsNum", unread > 0);
    setText("labTipsNum", unread);
    // An empty list means that there are no letters only once the server has told.
    setVisible("labTips", mails.empty() && model.isKnown());
    setText("labTips", tabs.getChosen() == Read ? "没有已读文件" : "没有未读文件");
    // The exchange stands last, so hasRung is spent only when the sound really plays.
    if (unread > 0 && tabs.getChosen() == Unread && !std::exchange(hasRung, true))
        engine().audio->playSound(RING);
    fillList(
        "meilListView", mails,
        [this](Cell& cell, const Mail& mail) {
            show(cell, mail);
            // The letter is captured by value, for mails ends with refresh() and the tap comes
            // later.
            cell.setHandle([this, mail] { read(mail); });
        },
        &Mail::id);
}

void EmailMainView::show(Cell& cell, const Mail& mail) {
    const char* chest = mail.received ? "res/icon/youjian_baoxiang1.png" : "res/icon/youjian_baoxiang2.png";
    const char* letter = mail.haveRead ? "res/icon/youjian_xinfeng2.png" : "res/icon/youjian_xinfeng1.png";
    cell.setPicture("layPhoto", mail.hasAttach() ? chest : letter);
    cell.setText("labTitle", "主题:  " + mail.title);
    cell.setText("labFrom", "来自:   " + mail.getSender());
    cell.setText("labTimer", mail.getSendTime());
}

// The letter takes the window's place until it is closed.
void EmailMainView::read(const Mail& mail) {
    if (!mail.haveRead) model<ModelEmail>().setReaded_REQ(mail.id);
    setVisible(false);
    events.listenTo(EmailReadView::show(mail)->events, StackedNode::GONE, [this] { setVisible(true); });
}
