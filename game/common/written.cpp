/*
 * Corrects a finished input in place. A name is checked first and either emptied or cut; a text is
 * cut first and then masked.
 */
#include "game/common/written.h"

#include "game/stage/alert_view.h"
#include "game/text/forbidden_word.h"
#include "game/text/texts.h"

static constexpr double LETTER = 2.0 / 3;
static constexpr int LONGEST_NAME = 6;

static void cut(Input& input, int width) {
    // A text of exactly this width passes without a message. Measuring and cutting use the same
    // LETTER, so that they agree.
    if (findStrLen(input.getText(), LETTER) <= width) return;
    AlertView::showMessage("不能超过" + std::to_string(width) + "个汉字");
    input.setText(subChina(input.getText(), 0, width, LETTER));
    input.letPlayerLook();
}

void tidyName(Input& input) {
    if (checkStringLaw(input.getText(), true)) {
        AlertView::showMessage("名称中不能包含特殊字符和数字");
        input.letPlayerLook();
        return input.setText("");
    }
    cut(input, LONGEST_NAME);
}

void tidyText(Input& input, int width) {
    cut(input, width);
    input.setText(ForbiddenWord(input.getText()));
}
