// The services of mail, friends and sect.
#include "game/link/service_meta.h"

using ServiceMeta::add;

// Puts message before the fields. The list comes by value, so role and gift can serve as list
// entries without it and as whole answers with it: a gift then reads message, handselKey,
// fromName, something, handselTime.
static std::vector<AnswerField> inAnswer(std::vector<AnswerField> fields) {
    fields.insert(fields.begin(), "message");
    return fields;
}

static void addMail() {
    add("3.4", "查询邮件", {},
        {"message", listOf("inboxs", {"id", "emailType", "fromName", "title", "content", "haveread", "attach",
                                      "receive", "date", "lasttime"})});
    // A single mail has other names than an entry of 3.4: emailKey for id, emailTitle for title,
    // haveRead for haveread, sendDate for date. Code that handles both has to look under each.
    add("3.102", "收到邮件", {},
        {"message", "emailKey", "emailType", "fromName", "emailTitle", "emailContent", "haveRead", "attach",
         "receive", "sendDate", "lasttime"});
}

static void addFriends() {
    // Shared by three lists of 21.0 and by the news 21.100 and 21.101, so a change here reaches
    // all five.
    const std::vector<AnswerField> role = {"roleKey", "name",  "avatar",      "level",  "combat",
                                           "viplv",   "realm", "offlineTime", "online", "organize"};
    const std::vector<AnswerField> gift = {"handselKey", "fromName", "something", "handselTime"};
    add("21.0", "查询好友", {},
        {"message", listOf("friends", role), listOf("applys", role), listOf("handsels", gift),
         listOf("blacklist", role), "counts", "becounts"});
    add("21.100", "新好友", {}, inAnswer(role));
    add("21.101", "好友申请", {}, inAnswer(role));
    add("21.102", "好友赠送", {}, inAnswer(gift));
}

static void addSect() {
    add("23.0", "查询宗门", {},
        {"message", "agencyKey", "agencyName", "ceoKey", "ceoName", "notice", "internals", "level", "exps",
         "enterLimit", "verify", "scaleValue", "members", "officeKey", "exploit"});
    // Each of the monsters has a receives list of its own, a list within the list.
    add("23.12", "查询宗门征战", {},
        {"message", "firstKey", "secondKey", "fithtCount", "sections", "victorys",
         listOf("harmdetails", {"roleKey", "name", "avatar", "level", "combat", "harmValue"}),
         listOf("monsters",
                {"monsterKey", "lastValue", "bossBox", listOf("receives", {"index", "soemthing"})})});
    add("23.17", "查询宗门祭祀", {},
        {"message", "prayTime", "prayKey", "prayString", "scaleValue", "totalCount"});
    add("23.100", "宗门经验变化", {}, {"message", "level", "exps", "change", "levelup", "changeType"});
    add("23.101", "加入宗门", {}, {"message"});
    add("23.102", "宗门贡献变化", {}, {"message", "totalValue"});
    add("23.103", "被逐出宗门", {}, {"message"});
}

void addCompanyServices() {
    addMail();
    addFriends();
    addSect();
}
