#pragma once

#include "game/link/model.h"

#include <string>
#include <vector>

// A letter in the inbox.
struct Mail {
    int64_t id = 0;
    std::string fromName, title, content;
    // What lies in it, as an award text.
    std::string attach;
    bool haveRead = false, received = false;
    // When it was sent, in milliseconds.
    double date = 0;

    bool hasAttach() const { return !attach.empty(); }
    std::string getSender() const { return fromName.empty() ? "系统邮件" : fromName; }
    // "3小时前", and from a day on the date.
    std::string getSendTime() const;
};

// The player's letters. What he does with one is kept here, whichever windows are open when the answer comes.
class ModelEmail : public Model {
public:
    // Raised whenever the inbox has come, or anything in it has changed.
    static constexpr News INBOX_CHANGED{"INBOX_CHANGED"};

    // Asks for the inbox: INBOX_CHANGED follows. Windows and red points make do with what is at hand;
    // entering the game asks anew, for letters may have come while the line was lost.
    void requestInbox();
    void openEmail_REQ();
    // Newest first.
    const std::vector<Mail>& getInbox() const { return inbox; }
    const Mail* getMail(int64_t id) const;
    // The server has told what is in it. A letter that came before doesn't count.
    bool isKnown() const { return isListed; }

    void setReaded_REQ(int64_t id);
    // Takes what lies in a letter, which comes by push. `answered` hears the answer, or nothing without one.
    void receiveAttach_REQ(int64_t id, Answered answered);
    void deleteEamil_REQ(int64_t id);

    // A letter has just come.
    void addNewEmail(const Value& push);
    // Unread letters light the red point.
    void resetEmailRedPoint_REQ();

protected:
    void catchUp() override { requestInbox(); }

private:
    Mail* find(int64_t id) { return const_cast<Mail*>(getMail(id)); }
    void changed();
    void showUnread();

    std::vector<Mail> inbox;
    bool isListed = false;
};
