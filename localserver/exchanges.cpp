/*
 * Answers 16.3: the day's count of a resource picks the rows of the price table that are due, and
 * their prices and amounts are summed into one payment. The count and the resource change only
 * after that payment, and a new day sets the counts back to zero.
 */
#include "game/data/tables.h"
#include "game/session/def_resource.h"
#include "game/text/texts.h"
#include "localserver/local_server.h"

#include <algorithm>

// In which order the role's "buyTimes" count the purchases of the day.
static constexpr int COUNTED[] = {RESOURCE_YOU_XI_BI, RESOURCE_TI_LI, RESOURCE_JING_LI, RESOURCE_SKILL_POINT};

static constexpr int NO_MORE = 116004;

// Diamonds for other resources, at the day's prices.
void serveExchanges(LocalServer& server) {
    server.on("16.3", [](Role& role, const Value& fields) {
        const auto place =
            static_cast<size_t>(std::ranges::find(COUNTED, fields["someKey"].integer()) - COUNTED);
        if (place == std::size(COUNTED)) throw Refusal{WRONG};
        Value bought = role["buyTimes"];
        const double count = countOf(fields["buyCount"]), before = bought[static_cast<int>(place)].number(),
                     after = before + count;
        double price = 0, amount = 0, found = 0;
        for (const Value::Entry& row : LocalServer::table(DIC_MALL_SPECIAL).fields()) {
            // Each row is one purchase of the day: with 2 made and 3 asked for, the rows whose
            // times are 3, 4 and 5 count.
            const Value &offer = row.value, times = offer["times"];
            if (!(offer["someKey"] == fields["someKey"]) || times.number() <= before ||
                times.number() > after)
                continue;
            role.needVip(offer["viplv"]);
            found++;
            price += splitText(offer["priceString"], ':')[2].number();
            amount += offer["count"].number();
        }
        // Fewer rows than purchases asked for means that the day's offers end before that, and
        // nothing has been paid yet.
        if (found < count) throw Refusal{NO_MORE};
        role.pay("1:1:" + numberToString(price));
        bought.setItem(place, after);
        role.change(fields["someKey"].integer(), amount);
        role.count(PURCHASES, fields["someKey"], count);
        return Record();
    });
    server.onNewDay([](Role& role) { role.set("buyTimes", List{0, 0, 0, 0}); });
}
