/*
 * Describes the mail services to the link and ties the mail room to the game: its window and
 * button, the request on entering, its red point and the push that brings a letter. The letters
 * themselves are kept by ModelEmail.
 */
#include "game/link/service_meta.h"
#include "game/mail/email_main_view.h"
#include "game/session/rooms.h"

static void addServices() {
    using ServiceMeta::add;
    add("3.4", "查询邮件", {},
        {"message", listOf("inboxs", {"id", "emailType", "fromName", "title", "content", "haveread", "attach",
                                      "receive", "date", "lasttime"})});
    add("3.6", "阅读邮件", {"emailKey"}, {"message"});
    add("3.7", "领取邮件附件", {"emailKey"}, {"message"});
    add("3.8", "删除邮件", {"emailKey"}, {"message"});
    // The push names its fields differently from 3.4, emailTitle instead of title and haveRead
    // instead of haveread; addNewEmail() reads them by these names.
    add("3.102", "收到邮件", {},
        {"message", "emailKey", "emailType", "fromName", "emailTitle", "emailContent", "haveRead", "attach",
         "receive", "sendDate", "lasttime"});
}

void installMail(Rooms& rooms) {
    addServices();
    rooms.add({.number = MODULE_EMAIL,
               .open = [] { createWithMask<EmailMainView>({}, {.opacity = 220, .popup = true}); },
               .button = "btnMail",
               .redPoint = "btnMailRed"});
    rooms.onEnterGame(DataTurn::Mail, [] { model<ModelEmail>().requestInbox(); });
    rooms.onRefreshRedPoints(RedPointTurn::Mail, [] { model<ModelEmail>().resetEmailRedPoint_REQ(); });
    rooms.onPush("3.102", [](const Value& push) { model<ModelEmail>().addNewEmail(push); });
}
