/*
 * Chooses the page for an activity tab by its index and makes it anew. An index without a case of
 * its own gets PageTargets, the one page that also takes `leave`, because its rows lead to other
 * places.
 */
#include "game/activities/pages/pages.h"

std::shared_ptr<BaseView> makeActivityPage(const ActivityTab& tab, Leave leave) {
    switch (tab.index) {
    case ActivityTab::LoginPrize:
        return std::make_shared<PageSevenDaysLogin>();
    case ActivityTab::OpenFund:
        return std::make_shared<PageOpenFund>();
    case ActivityTab::GiftCode:
        return std::make_shared<PageGiftCode>();
    case ActivityTab::VipGifts:
        return std::make_shared<PageVIPGift>();
    case ActivityTab::PayByDays:
        return std::make_shared<PagePayByDays>(tab);
    case ActivityTab::PayByUsers:
        return std::make_shared<PagePayByUsers>(tab);
    case ActivityTab::Change:
        return std::make_shared<PageChange>();
    default:
        return std::make_shared<PageTargets>(tab, std::move(leave));
    }
}
