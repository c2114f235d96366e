#include "game/common/countdown.h"

#include "game/account/model_user.h"

#include <cmath>

static constexpr const char* NAME = "countdown";

// Hangs on the widget whose text it writes.
class Countdown : public Node {
public:
    Countdown(Widget& text, double moment, TimeFormat format, std::function<void()> ended)
        : text(text), moment(moment), format(std::move(format)), ended(std::move(ended)) {
        setName(NAME);
        show();
        if (left > 0) eachFrame([this](double) { show(); });
    }

private:
    void show() {
        const double now = std::max(0.0, std::ceil(moment - model<ModelUser>().getServerTime()));
        if (now == left) return;
        left = now;
        text.setText(format(left));
        if (left > 0 || !getParent()) return;
        const auto callback = ended;
        remove();
        if (callback) callback();
    }

    Widget& text;
    const double moment;
    const TimeFormat format;
    const std::function<void()> ended;
    double left = -1;
};

void countDown(Widget& text, double moment, TimeFormat format, std::function<void()> ended) {
    if (Node* before = text.find(NAME)) before->remove();
    if (moment > 0) text.add<Countdown>(text, moment, std::move(format), std::move(ended));
}
