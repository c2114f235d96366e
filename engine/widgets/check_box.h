#pragma once

#include "engine/widgets/widget.h"

// A box to tick: one picture without the tick and one with it.
class CheckBox : public Widget {
public:
    CheckBox(std::string empty, std::string ticked);

    bool isChecked() const { return checked; }
    // By code; only a tap calls the handler.
    void setChecked(bool on);
    void setChangeHandler(std::function<void(bool checked)> handler) { changed = std::move(handler); }

protected:
    void onTap() override;

private:
    std::string empty, ticked;
    bool checked = false;
    std::function<void(bool)> changed;
};
