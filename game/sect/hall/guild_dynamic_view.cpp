/*
 * Turns the sect's news into a list of coloured sentences. lineOf builds one line of rich text
 * from a record's type, its two names and its time. The window fills its list from what ModelGuild
 * holds, once when it opens and again on each GUILD_DYMICINFO. Asking is kept apart from drawing:
 * requests go out through keepLooking and after each GUILD_DATA_BACK.
 */
#include "game/sect/hall/guild_dynamic_view.h"

#include "game/common/keep_looking.h"
#include "game/common/long_text.h"
#include "game/sect/model_guild.h"
#include "game/session/def_guild.h"
#include "game/stage/rich_text_ex.h"
#include "game/text/game_color.h"
#include "game/text/time_util.h"

// Names stand as they are: whatever they hold, they are no mark-up.
static std::shared_ptr<RichText> lineOf(const Value& news) {
    auto line = std::make_shared<RichTextEX>(Value(), 22.0f);
    auto say = [&](const std::string& words) { line->addText(words, HEX2RGB(color::_e5d996)); };
    auto name = [&](const std::string& who) { line->addText(who, HEX2RGB(color::_f9970a)); };
    const std::string actor = news["operater"].text(), target = news["targeter"].text();
    // The division comes before the formatting: a createTime of 5000 is handed over as 5.
    say(TimeUtil::getComNameTime(news["createTime"].number() / 1000) + "  ");
    switch (news["doType"].integer()) {
    case ORGANIZE_LOG_CREATE:
        name(actor), say("创建了宗门");
        break;
    case ORGANIZE_LOG_JOIN:
        name(actor), say("加入了宗门");
        break;
    case ORGANIZE_LOG_REMOVE:
        name(actor), say("将"), name(target), say("逐出宗门");
        break;
    case ORGANIZE_LOG_QUIT:
        name(actor), say("退出宗门");
        break;
    case ORGANIZE_LOG_CFIRST:
        name(target), say("被提升为门主");
        break;
    case ORGANIZE_LOG_UOFFICE:
        name(target), say("被提升为副门主");
        break;
    case ORGANIZE_LOG_ROFFICE:
        name(target), say("被降职为成员");
        break;
    case ORGANIZE_LOG_EXP:
        // Both names are joined into one run of the same colour, so an empty one leaves no trace.
        name(actor + target), say("宗门经验增加" + news["extraString"].text());
        break;
    default:
        // The time has been added by now, so it has to go again. A record of another type keeps
        // its row, but without words.
        line->clear();
    }
    return line;
}

GuildDynamicView::GuildDynamicView(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("guild0");
    loadLayout("guildDynamicView");
    setHandle("btnClose", [this] { close(); });
    auto show = [this] {
        fillList("ScrollView", model<ModelGuild>().getNews(),
                 [](Cell& cell, const Value& news) { growWithText(cell, "line", lineOf(news)); });
    };
    listen(model<ModelGuild>(), ModelGuild::GUILD_DYMICINFO, show);
    // Shows what the model holds already, before any answer.
    show();
    // Whoever has just joined learns first which sect it is.
    auto ask = [] { model<ModelGuild>().reqGuildDymicData(); };
    listen(model<ModelGuild>(), ModelGuild::GUILD_DATA_BACK, ask);
    keepLooking(*this, ask);
}
