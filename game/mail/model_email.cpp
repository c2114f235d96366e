/*
 * Keeps the player's letters and turns the server's answers and pushes into changes of them. Each
 * such change ends in changed(), which sorts the inbox, sets the red point and raises
 * INBOX_CHANGED for the open windows. Requests about a letter keep its id and look it up again
 * when the answer comes, for the inbox may have been replaced in between.
 */
#include "game/mail/model_email.h"

#include "engine/base/utf8.h"
#include "game/account/model_user.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/text/time_util.h"

#include <algorithm>
#include <cmath>

std::string Mail::getSendTime() const {
    constexpr double MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
    // At least a minute, so that a letter just sent, or dated ahead of the server's clock, counts
    // as one minute old and not as zero or less. An age of 7500 seconds gives floor(7500 / 3600) =
    // 2 hours.
    const double age = std::max(MINUTE, model<ModelUser>().getServerTime() - date / 1000);
    if (age < HOUR) return shortNumber(std::floor(age / MINUTE)) + "分钟前";
    if (age < DAY) return shortNumber(std::floor(age / HOUR)) + "小时前";
    std::string day = TimeUtil::getComNameTime(date / 1000);
    // Drops what follows the first blank; without a blank find() gives npos, and min() keeps the
    // whole text.
    day.resize(std::min(day.size(), day.find(' ')));
    replaceAll(day, "年0", "年");
    replaceAll(day, "月0", "月");
    return day;
}

// --- The inbox

void ModelEmail::requestInbox() {
    send("3.4", {}, [this](const Value& answer) {
        // A failed request keeps the letters at hand and leaves isListed as it was.
        if (!succeeded(answer)) return showUnread();
        isListed = true;
        inbox.clear();
        for (const Value& mail : answer["inboxs"].items())
            inbox.push_back({.id = mail["id"].id(),
                             .fromName = mail["fromName"].text(),
                             .title = mail["title"].text(),
                             .content = mail["content"].text(),
                             .attach = mail["attach"].text(),
                             .haveRead = mail["haveread"].isYes(),
                             .received = mail["receive"].isYes(),
                             .date = mail["date"].number()});
        changed();
    });
}

void ModelEmail::openEmail_REQ() {
    isListed ? raise(INBOX_CHANGED) : requestInbox();
}

// The pointer holds only until the inbox next changes.
const Mail* ModelEmail::getMail(int64_t id) const {
    auto found = std::ranges::find(inbox, id, &Mail::id);
    return found == inbox.end() ? nullptr : &*found;
}

void ModelEmail::changed() {
    std::ranges::stable_sort(inbox, std::greater(), &Mail::date);
    showUnread();
    raise(INBOX_CHANGED);
}

// --- What the player does

void ModelEmail::setReaded_REQ(int64_t id) {
    ask("3.6", Record{{"emailKey", id}}, [this, id](const Value&) {
        if (Mail* mail = find(id)) mail->haveRead = true;
        changed();
    });
}

void ModelEmail::receiveAttach_REQ(int64_t id, Answered answered) {
    askFor("3.7", Record{{"emailKey", id}}, [this, id, answered = std::move(answered)](const Value& answer) {
        if (Mail* mail = find(id); mail && succeeded(answer)) mail->received = true;
        // Comes before answered(): EmailReadView thus learns of received while isTaking still
        // hides its button, and after a success the button doesn't show up again.
        changed();
        answered(answer);
    });
}

void ModelEmail::deleteEamil_REQ(int64_t id) {
    ask("3.8", Record{{"emailKey", id}}, [this, id](const Value&) {
        std::erase_if(inbox, [=](const Mail& mail) { return mail.id == id; });
        changed();
    });
}

// --- What the server tells

void ModelEmail::addNewEmail(const Value& push) {
    if (!succeeded(push)) return;
    // An inbox that was asked for meanwhile may hold it already.
    const int64_t id = push["emailKey"].id();
    std::erase_if(inbox, [=](const Mail& mail) { return mail.id == id; });
    inbox.push_back({.id = id,
                     .fromName = push["fromName"].text(),
                     .title = push["emailTitle"].text(),
                     .content = push["emailContent"].text(),
                     .attach = push["attach"].text(),
                     .haveRead = push["haveRead"].isYes(),
                     .received = push["receive"].isYes(),
                     .date = push["sendDate"].number()});
    // Must come before the red point is lit: showUnread() inside it puts the light out when no
    // letter is unread.
    changed();
    // Also for one that came read.
    showRedPoint(MODULE_EMAIL, true);
}

void ModelEmail::resetEmailRedPoint_REQ() {
    isListed ? showUnread() : requestInbox();
}

void ModelEmail::showUnread() {
    // all_of is true for an empty inbox, which therefore leaves the light off.
    showRedPoint(MODULE_EMAIL, !std::ranges::all_of(inbox, &Mail::haveRead));
}
