#include "game/link/service_meta.h"
#include "game/session/rooms.h"

void installSect(Rooms&) {
    using ServiceMeta::add;
    add("23.0", "查询宗门", {},
        {"message", "agencyKey", "agencyName", "ceoKey", "ceoName", "notice", "internals", "level", "exps",
         "enterLimit", "verify", "scaleValue", "members", "officeKey", "exploit"});
    add("23.12", "查询宗门征战", {},
        {"message", "firstKey", "secondKey", "fithtCount", "sections", "victorys",
         listOf("harmdetails", {"roleKey", "name", "avatar", "level", "combat", "harmValue"}),
         listOf("monsters",
                {"monsterKey", "lastValue", "bossBox", listOf("receives", {"index", "soemthing"})})});
    add("23.17", "查询宗门祭祀", {},
        {"message", "prayTime", "prayKey", "prayString", "scaleValue", "totalCount"});
    add("23.100", "宗门经验变化", {}, {"message", "level", "exps", "change", "levelup", "changeType"});
    add("23.101", "加入宗门", {}, {"message"});
    add("23.102", "宗门贡献变化", {}, {"message", "totalValue"});
    add("23.103", "被逐出宗门", {}, {"message"});
}
