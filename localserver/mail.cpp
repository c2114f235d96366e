// The inbox of each role: letters, and what they bring.
#include "localserver/chance.h"
#include "localserver/local_server.h"

// What it returns is the letter in the inbox itself, not a copy, so what a caller sets on it
// stays. An unknown key ends the request with a refusal.
static Value letterOf(Role& role, const Value& fields) {
    constexpr int NO_LETTER = 103001;
    const Value letter = role.own("3.4")["inboxs"].find("id", fields["emailKey"]);
    if (letter.isNothing()) throw Refusal{NO_LETTER};
    return letter;
}

// Puts the letter into the inbox and tells the client of it at once. The two records name the same
// things differently, such as `title` and `emailTitle`, so a new field has to go into both.
void Role::sendLetter(std::string_view title, std::string_view content, const Value& attach,
                      const Value& from) {
    const Value letter =
        Record{{"id", newKey()},       {"emailType", 1}, {"fromName", from}, {"title", title},
               {"content", content},   {"haveread", 0},  {"attach", attach}, {"receive", 0},
               {"date", server.now()}, {"lasttime", 0}};
    own("3.4")["inboxs"].add(letter);
    push("3.102", Record{{"emailKey", letter["id"]},
                         {"emailType", letter["emailType"]},
                         {"fromName", from},
                         {"emailTitle", title},
                         {"emailContent", content},
                         {"haveRead", 0},
                         {"attach", attach},
                         {"receive", 0},
                         {"sendDate", letter["date"]},
                         {"lasttime", 0}});
}

void Role::sendOwed() {
    std::string all;
    for (const Value::Entry& owed : own("owed").fields()) all += "#" + owed.value.text();
    // Emptied once all of it is gathered, so that the next call does not send it again.
    record.set("owed", {});
    // With nothing owed the text is empty and no letter goes out.
    if (all = summed(all); !all.empty())
        sendLetter("替你收着的东西", "这些都是你的。上回没来得及拿，先替你收在这里了~", all);
}

void serveMail(LocalServer& server) {
    server.on("3.6", [](Role& role, const Value& fields) {
        letterOf(role, fields).set("haveread", 1);
        return Record();
    });
    server.on("3.7", [](Role& role, const Value& fields) {
        Value letter = letterOf(role, fields);
        // Who asks again has only missed the answer.
        if (letter["receive"].isYes()) return Record();
        // Set on the letter in the inbox, where the check above finds it next time.
        letter.set("receive", 1);
        role.show(role.give(letter["attach"]));
        return Record();
    });
    server.on("3.8", [](Role& role, const Value& fields) {
        const Value letter = letterOf(role, fields);
        // Goes by the whole letter and does not look at `receive`, so an attachment not yet taken
        // goes with it.
        std::erase(role.own("3.4")["inboxs"].list(), letter);
        return Record();
    });
}
