#pragma once

#include "game/raid/capture.h"
#include "game/stage/base_view.h"

#include <functional>
#include <optional>

struct Stronghold;

// One of the two incomes of a stronghold: what it has brought so far, how that came about, and the claim. At
// a friend's, who is in trouble there, the player helps instead.
class IncomePanel : public BaseView {
public:
    // How the panels differ.
    struct Kind {
        RaidIncome income;
        const char *layout, *title;
        // Which tip says that the help was refused.
        const char* helpFailed;
    };
    // `leave` closes the window around it.
    IncomePanel(std::string moduleName, const Kind& kind, const Stronghold& stronghold, bool isFriends,
                std::function<void()> leave);
    // Shows everything as the model knows it now.
    void refresh();

protected:
    void onEnter() override;
    // What only this income has. The moment at which it brings something next is told to showNext().
    virtual void showCapture(const Capture& capture) = 0;
    // The server has paid it out.
    virtual void claimed() {}

    // Lets a label count down behind some words; empty when that moment has come.
    void countTo(std::string_view label, const std::string& words, double moment);
    // The same for the next income. While more is to come, the server is asked for it once it is due.
    void showNext(const std::string& words, double moment, bool isMoreToCome);
    void setClaimable(bool on);

    const Stronghold& stronghold;
    const bool isFriends;

private:
    void showNotes(const std::vector<RaidNote>& notes);
    void claim();
    void help();

    const Kind& kind;
    const std::function<void()> leave;
    bool isClaiming = false;
    // The moment for which the server was asked.
    std::optional<double> askedFor;
    std::optional<std::vector<RaidNote>> notesShown;
};
