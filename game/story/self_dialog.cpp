/*
 * Shows the portrait for PORTRAIT alone, plays its opening at once, and types the line when
 * initialize() is called.
 */
#include "game/story/self_dialog.h"

#include "game/common/typewriter.h"
#include "game/session/session.h"

SelfDialog::SelfDialog(int wType) : Cell("selfDialog", {612, 253}) {
    setVisible("portrait", wType == PORTRAIT);
    getLayout().play("open");
}

void SelfDialog::initialize(const StoryLine& line) {
    model<Typewriter>().showContentController(getWidget<Text>("words"), line.contentWithName());
}
