/*
 * Fetches the faces, works out which are locked, and changes the one in use. The avatar itself is
 * kept in ModelUser, so isInUse() follows it without a new list.
 */
#include "game/team/model_head_icons.h"

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

#include <algorithm>

bool HeadIcon::isLocked() const {
    // all_of is true for an empty list, so a face without conditions is unlocked.
    return !std::ranges::all_of(conditions, &Condition::isMet);
}

bool HeadIcon::isInUse() const {
    return baseKey == model<ModelUser>().getAvatar();
}

static HeadIcon read(const Value& record) {
    HeadIcon icon{.baseKey = record["baseKey"].integer(), .hasConditions = record["conditions"].isList()};
    const Value texts = splitText(TableMetaHelper::getRow(DIC_HEAD_ICON, icon.baseKey)["details"], '#');
    // The n-th piece of the row's details describes the n-th condition, so both must keep the same
    // order. A condition "3:10" means 3 reached of 10 needed.
    for (int i = 0; const Value& condition : record["conditions"].items()) {
        const Value fields = splitText(condition, ':');
        icon.conditions.push_back({texts[i++].text(), fields[0].id(), fields[1].id()});
    }
    return icon;
}

void ModelHeadIcons::getHeadIconInfo_REQ() {
    send("2.15", {}, [this](const Value& answer) {
        // After a failure the former list stays and no event is raised.
        if (!succeeded(answer)) return;
        headIconInfo.clear();
        for (const Value& record : answer["avatarDetails"].items()) headIconInfo.push_back(read(record));
        std::ranges::sort(headIconInfo, {}, &HeadIcon::baseKey);
        raise(HEAD_ICON_INFO_DATA_READY);
    });
}

void ModelHeadIcons::useHeadIcon_REQ(int baseKey, Done done) {
    ask(
        "2.16", Record{{"avatarKey", baseKey}},
        [this](const Value& answer) {
            // Set before the event, because its listeners read the avatar at once.
            model<ModelUser>().setRoleValue("avatar", answer["avatar"]);
            raise(Event::HEAD_ICON_USE_SUCCESS);
        },
        std::move(done));
}

void ModelHeadIcons::findOut() {
    home.get<ModelUser>().lookAgain([this] { raise(Event::HEAD_ICON_USE_SUCCESS); });
}
