/*
 * Shows one of two pictures by a flag; a tap turns the flag first and then tells the handler.
 */
#include "engine/widgets/check_box.h"

CheckBox::CheckBox(std::string empty, std::string ticked)
    : Widget(empty), empty(std::move(empty)), ticked(std::move(ticked)) {
    setTouchEnabled(true);
}

void CheckBox::setChecked(bool on) {
    if (on == checked) return;
    checked = on;
    setPicture(checked ? ticked : empty);
}

void CheckBox::onTap() {
    setChecked(!checked);
    // Called through a copy, so the handler may set another.
    if (auto handler = changed) handler(checked);
}
