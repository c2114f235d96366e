/*
 * Keeps the server's counts for both kinds of draw and turns them into prices, waiting times and
 * the red point. Both requests pass their answers to takeState, which updates the fields that
 * came; a draw then also fills selectCards. News carries no cards, so the members are complete
 * before it is raised and listeners read them from here.
 */
#include "game/draws/model_pop_card.h"

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/items/model_prop.h"
#include "game/session/def_modules.h"
#include "game/session/def_resource.h"
#include "game/session/red_point.h"
#include "game/text/texts.h"

#include <cmath>

static constexpr int TICKET = 7103;

// Fields of a parameter that holds price, something else, and discount.
static Value fieldsOf(std::string_view parameter) {
    return splitText(TableMetaHelper::getSystemByKey(parameter), '#');
}

ModelPopCard::ModelPopCard()
    : sysActivityMoney(fieldsOf("CARD_SELECT_ACTIVITY_CONFIGS")[0].number()),
      sysActivityScale(fieldsOf("CARD_SELECT_ACTIVITY_CONFIGS")[1].number()),
      sysTicketsId(fieldsOf("CARD_SELECT_NORMAL_CONFIGS")[1].integer()),
      sysSuperCoolTime(fieldsOf("CARD_SELECT_SUPER_CONFIGS")[1].number()),
      cirStartNum(fieldsOf("CARD_SELECT_SECRET_CONFIGS")[0].integer()),
      circulationLen(static_cast<int>(splitText(fieldsOf("CARD_SELECT_SECRET_CONFIGS")[1], ':').size())),
      normal{{RESOURCE_YOU_XI_BI, fieldsOf("CARD_SELECT_NORMAL_CONFIGS")[0].number()},
             fieldsOf("CARD_SELECT_NORMAL_CONFIGS")[2].number()},
      supreme{{RESOURCE_CHONG_ZHI_BI, fieldsOf("CARD_SELECT_SUPER_CONFIGS")[0].number()},
              fieldsOf("CARD_SELECT_SUPER_CONFIGS")[2].number()} {}

// --- What is drawn from

Price ModelPopCard::getPrice(Kind kind, int draws) const {
    const Rate& rate = kind == Supreme ? supreme : normal;
    if (draws == 1) return rate.single;
    // The factor ten and the tenths cancel out, so one multiplication is enough: at 280 each and a
    // scale of 9, ten cost 2520. Adding 0.5 before floor rounds to the nearest whole.
    return {rate.single.currency, std::floor(rate.single.amount * rate.scale + 0.5), rate.single.type};
}

double ModelPopCard::getPopCardTime() const {
    // Rounds up, so 0.2 seconds left still count as 1 and 0 means that the moment has really come.
    // A freeMoment of 0 lies in the past and gives 0 too.
    return std::max(0., std::ceil(freeMoment - model<ModelUser>().getServerTime()));
}

// After the first eight tens, the last two take turns.
int ModelPopCard::getWordType() const {
    constexpr int LAST = 8;
    int ten = superNum / 10 + 1;
    // With 79 draws made it is the eighth ten. From 80 on the ninth becomes 7, the tenth 8, the
    // eleventh 7 again.
    if (ten > LAST) ten = LAST - ten % 2;
    return TableMetaHelper::getData(DIC_POPCARDSPEOPLE)[std::to_string(ten)]["wordType"].integer();
}

void ModelPopCard::takeState(const Value& answer) {
    hasState = true;
    // Each field falls back on its present value, so an answer may leave out what it does not
    // tell.
    superNum = answer["supers"].integer(superNum);
    normalNum = answer["generals"].integer(normalNum);
    tickets = answer["tickets"].integer(tickets);
    activityCount = answer["activitys"].integer(activityCount);
    activityType = answer["activityType"].integer(activityType);
    // A wait that is over is so for good, whether it is told or not.
    const double coolTime = answer["coolTime"].number(getPopCardTime());
    // Stored as a moment of the server's clock rather than a remaining time, so it need not be
    // counted down.
    freeMoment = coolTime > 0 ? model<ModelUser>().getServerTime() + coolTime : 0;
}

void ModelPopCard::updateTaskRed() {
    // The bag has the last word on tickets and replaces the number that an answer brought.
    tickets = model<ModelProp>().getPropNum(TICKET);
    showRedPoint(MODULE_CARD, getPopCardTime() == 0 || tickets > 0);
    raise(CHANGED);
}

// --- Requests

void ModelPopCard::reqCardData(Done done) {
    send(
        "15.0", {},
        [this, done](const Value& answer) {
            // A refused answer leaves the state as it was; the caller still hears of it, with
            // false.
            if (succeeded(answer)) {
                takeState(answer);
                raise(CHANGED);
            }
            if (done) done(succeeded(answer));
        },
        [done] {
            if (done) done(false);
        });
}

static DrawnCard readCard(const Value& id) {
    enum CardType { Partner = 1, Item = 2, Shards = 4, Rarity = 5 };
    const Value row = TableMetaHelper::getData(DIC_POPCARDS)[id.text()];
    const int type = row["cardType"].integer();
    // A partner does not show a count here; makeCard writes one for him only if he is converted.
    return {.isPartner = type == Partner,
            .selectKey = row["selectKey"].integer(),
            .selectCount = row["selectCount"].integer(),
            .showsCount = type == Item || type == Shards || type == Rarity,
            .cardLv = row["cardLv"].integer()};
}

void ModelPopCard::reqPopCardData(Kind kind, int draws) {
    ask(
        "15.1", Record{{"selectType", kind}, {"selectCount", draws}},
        [=, this](const Value& answer) {
            takeState(answer);
            popType = kind;
            count = draws;
            selectCards.clear();
            for (const Value& id : answer["selectCards"].items()) selectCards.push_back(readCard(id));
            // Places count from 0 in the list just filled, so this comes after it. In a draw of
            // ten, 1 marks the second card, while 12 or something without a number, read as -1, is
            // passed over.
            for (const Value& place : answer["converts"].items())
                if (const int at = place.integer(-1); at >= 0 && at < static_cast<int>(selectCards.size()))
                    selectCards[static_cast<size_t>(at)].isConverted = true;
            // Raises CHANGED as well, so counts and tickets are up to date before the cards are
            // announced.
            updateTaskRed();
            raise(count == 1 ? ONEPOPCARDS : TENPOPCARDS);
        },
        [this](bool isDrawn) {
            // A draw that worked has raised its own news already; this one lets the window go on
            // after a failure.
            if (!isDrawn) raise(ENABLED_TRUE_BUTTON);
        });
}
