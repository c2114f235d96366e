#include "game/link/service_meta.h"
#include "game/session/rooms.h"

void installMail(Rooms&) {
    using ServiceMeta::add;
    add("3.4", "查询邮件", {},
        {"message", listOf("inboxs", {"id", "emailType", "fromName", "title", "content", "haveread", "attach",
                                      "receive", "date", "lasttime"})});
    add("3.6", "阅读邮件", {"emailKey"}, {"message"});
    add("3.7", "领取邮件附件", {"emailKey"}, {"message"});
    add("3.8", "删除邮件", {"emailKey"}, {"message"});
    add("3.102", "收到邮件", {},
        {"message", "emailKey", "emailType", "fromName", "emailTitle", "emailContent", "haveRead", "attach",
         "receive", "sendDate", "lasttime"});
}
