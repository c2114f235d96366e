// Everybody who has a name, in the words of looks.cpp, clothes.cpp and person.cpp.
#include "people.h"

#include <sstream>

using Words = std::map<std::string, std::string>;

// Maps a person's full name to a line of words parted by blanks. A word with '=' in it becomes a
// setting of the piece, any other word one of its looks, and described() does that sorting, so a
// new word needs no change here. The pieces of a long entry are joined by the compiler with
// nothing between them, which is why a piece that isn't the last ends in a blank: without it,
// "stands=easy " and "hip" would run together as stands=easyhip. Two entries under one name raise
// no error, and only one of them is kept.
static const Words& people() {
    static const Words PEOPLE = {
        {"npc_yunqi", "man robe=white trim=blue accent=sky hair=black skin=light "
                      "eyes=brown oval almond keen small wave tail topknot band "
                      "crossed gown sash sword stands=easy hip fights=guarding"},
        // --- the partners
        {"npc_shenqinghe", "man robe=jade trim=straw accent=orange hair=umber skin=tan eyes=green "
                           "square open keen straight swept tail topknot bound tunic belt sword "
                           "held=beside stands=rested hip fights=guarding"},
        {"harem_lumei", "woman robe=white trim=red accent=red hair=chestnut skin=light "
                        "eyes=green pointed sharp arched curtain tail ribbons bound tunic belt "
                        "blade held=shoulder stands=easy hip fights=lunging guard=guard "
                        "raises=signing"},
        {"harem_tellaro", "woman robe=jade trim=orange accent=orange hair=brown skin=light "
                          "eyes=blue round gentle soft parted long braid leaf plain apron "
                          "freckles gown sash near=leaning leaning stands=rested fights=waiting "
                          "raises=pushing"},
        {"harem_xiaowangshu", "woman robe=blue trim=sky accent=sky hair=blue skin=fair eyes=grey pointed "
                              "narrow thin blunt long sidebun moon strands dress sword held=slung "
                              "stands=aside hanging fights=guarding guard=forward raises=signing"},
        {"harem_suwanqing",
         "woman robe=red trim=gold accent=red hair=plum skin=fair eyes=grey oval almond arched wave long "
         "coil peony mole dress fan stands=rested hip fights=waiting guard=guard raises=spreading"},
        {"npc_tiewushuang", "man stout robe=ink trim=brown accent=red hair=black skin=dark eyes=grey heavy "
                            "open thick broad bald none plain beard band apron rolled tunic belt hammer "
                            "held=planted stands=planted leaning fights=guarding"},
        {"harem_liutingyu", "woman robe=teal trim=cream accent=sky hair=umber skin=fair eyes=brown "
                            "oval gentle soft curtain long loops drop strands dress zither "
                            "stands=askance folded fights=guarding raises=folded"},
        {"npc_yunzhonghe", "man slim robe=white trim=black accent=red hair=black skin=light lean "
                           "sharp arched straight swept nape topknot feather domino whiskers gown "
                           "sash fan stands=proud behind fights=waiting"},
        {"harem_qinguanyue", "woman robe=purple trim=gold accent=gold hair=plum skin=fair eyes=violet round "
                             "open thin fringe long twinbuns stars strands dress plume stands=aside signing "
                             "fights=stepping guard=guard raises=signing"},
        {"npc_baiyan", "man slim robe=grey trim=cream accent=blue hair=umber skin=fair eyes=brown lean "
                       "gentle level straight bare nape scholar brush spectacles gown pendant book "
                       "stands=askance pointing fights=waiting"},
        {"harem_huanongying", "woman robe=rose trim=green accent=pink hair=chestnut skin=light eyes=amber "
                              "pointed open arched fringe bob plain goggles blossom bound tunic belt mallet "
                              "stands=stepping waving fights=planted guard=guard raises=threatening"},
        {"harem_chengsuxin", "woman robe=gold trim=white accent=white hair=black skin=light "
                             "eyes=brown round almond thin parted nape braid kerchief satchel gown "
                             "sash gourd stands=easy offering fights=guarding raises=pushing"},
        {"npc_yanguinan", "man sturdy robe=red trim=black accent=red hair=umber "
                          "skin=tan eyes=green square sharp thick straight bare "
                          "tail helmet stubble slashed armour bound tunic belt "
                          "spear stands=planted hip fights=guarding"},
        {"harem_luobing", "woman robe=sky trim=white accent=white hair=silver skin=fair eyes=grey "
                          "oval sharp thin curtain long fur furred rosy gown sash sword "
                          "held=hugged stands=rested crossed-arms fights=lunging guard=guard "
                          "raises=signing"},
        {"harem_yanruoshui", "woman robe=blue trim=cream accent=sky hair=brown skin=fair eyes=brown "
                             "oval almond arched parted long coil tassel drop strands shawl dress "
                             "near=hearted stands=stepping offering fights=waiting raises=spreading"},
        {"npc_jiangzhuliu", "man sturdy robe=blue trim=straw accent=red hair=grey skin=dark "
                            "eyes=brown square open bushy broad bare loose straw beard rolled tunic "
                            "belt oar stands=easy belted fights=planted"},
        {"harem_murongxue", "woman robe=ink trim=grey accent=grey hair=black skin=fair eyes=blue "
                            "pointed sharp level wave bob plain scar bound tunic belt broken "
                            "stands=aside behind fights=guarding guard=guard raises=pushing"},
        {"npc_chutiankuo", "man robe=gold trim=black accent=red metal=gold hair=black skin=light eyes=blue "
                           "oval sharp keen straight curtain loose coronet downy closed embroidered gown "
                           "belt cape sword held=planted stands=planted leaning fights=planted"},
        {"npc_situran", "man robe=red trim=gold accent=gold hair=ginger skin=warm eyes=amber "
                        "pointed open thick small wild nape plain sooty band bound tunic belt "
                        "rocket stands=stepping threatening fights=lunging"},
        {"npc_xiechenzhou", "man sturdy robe=grey trim=blue accent=blue hair=grey skin=tan "
                            "eyes=green square open thick broad bare nape bandana patch beard bound "
                            "tunic belt shield stands=proud hip fights=planted"},
        {"harem_tangxiaoman", "woman robe=green trim=cream accent=red hair=brown skin=light eyes=blue round "
                              "open soft fringe nape twinbuns kerchief freckles apron rolled gown sash ladle "
                              "stands=rested hip fights=guarding guard=guard raises=threatening"},
        {"harem_zhuhongling", "woman robe=red trim=straw accent=red hair=black skin=fair eyes=amber "
                              "pointed almond arched high tail ribbons painted bound tunic sash silk "
                              "stands=crossing signing fights=lunging raises=signing"},
        {"npc_wenyu",
         "man robe=cream trim=jade accent=jade hair=umber skin=light eyes=brown square gentle thick straight "
         "bare tail topknot rolled gown pendant mallet stands=easy offering fights=waiting"},
        {"npc_nangongshuo",
         "man sturdy robe=ink trim=sky accent=sky hair=blue skin=light eyes=brown square open thick straight "
         "wave nape crown goatee furred cape bound gown belt sword held=planted stands=proud behind "
         "fights=guarding"},
        // --- friends of the story
        {"harem_cenwan", "woman robe=lilac trim=plum accent=purple hair=black "
                         "skin=fair eyes=violet oval gentle thin curtain long "
                         "sidebun tassel dress umbrella stands=aside lifting"},
        {"harem_ducaiwei", "woman robe=green trim=cream accent=straw hair=umber skin=light "
                           "eyes=green round almond soft swept nape braid plain leaf basket gown "
                           "sash near=belted stands=stepping waving"},
        {"harem_chumengyao", "woman robe=rose trim=cream accent=pink hair=brown skin=fair eyes=brown "
                             "oval open thin fringe long loops blossom strands shawl dress fan "
                             "stands=rested hearted"},
        {"npc_shifu",
         "man robe=white trim=grey accent=red hair=white skin=light eyes=grey round gentle drooping straight "
         "high loose topknot lined flowing gown sash gourd stands=easy offering"},
        {"npc_qianzhanggui", "man stout robe=gold trim=red accent=red hair=black skin=light "
                             "eyes=brown round narrow thin broad bare nape cap twirled closed gown "
                             "belt abacus stands=proud belted"},
        {"npc_shenyebai", "man robe=plum metal=silver trim=grey accent=purple hair=silver "
                          "skin=fair eyes=violet lean sleepy level hooked curtain long coronet "
                          "lined cape gown sash flute stands=aside behind"},
        {"npc_laobanniang", "woman robe=orange trim=brown accent=rose hair=umber skin=light "
                            "eyes=amber round almond arched wave nape coil peony mole gown apron "
                            "sash near=hip stands=rested offering"},
        // --- the people of the road
        {"npc_zhangfang", "man slim robe=grey trim=brown accent=gold hair=umber skin=light lean "
                          "narrow level hooked bare nape cap spectacles goatee closed gown belt "
                          "abacus stands=askance signing"},
        {"npc_chushi", "man stout robe=cream trim=red accent=red hair=black skin=warm round "
                       "open thick broad cropped none cook twirled apron rolled tunic belt "
                       "ladle stands=planted hip"},
        {"npc_laozhe", "man robe=brown trim=cream accent=gold hair=white "
                       "skin=warm round gentle drooping broad high nape topknot "
                       "lined flowing gown sash crook stands=stooped behind"},
        {"npc_huolang",
         "man robe=orange trim=brown accent=green hair=brown skin=tan oval open thick small swept nape "
         "bandana stubble basket scarf bound tunic belt staff held=shoulder stands=stepping waving"},
        {"npc_laochuanfu", "man robe=teal trim=straw accent=straw hair=white skin=dark lean narrow "
                           "drooping broad bare nape straw lined flowing rolled tunic belt oar "
                           "stands=easy belted"},
        {"npc_nvxia", "woman robe=teal trim=black accent=orange hair=black skin=light oval "
                      "sharp arched swept tail topknot guard bound tunic belt cape sword "
                      "held=hugged stands=aside crossed-arms"},
        {"npc_jianke", "man robe=blue trim=cream accent=blue hair=black skin=light lean sharp "
                       "keen straight bare tail topknot band whiskers bound gown belt sword "
                       "held=shoulder stands=crossing hip fights=guarding"},
        {"npc_jiantong", "man slim robe=sky trim=white accent=blue hair=umber skin=light square open "
                         "thick straight bare nape topknot bound tunic belt cape sword held=back "
                         "stands=straight signing fights=guarding"},
        {"npc_shusheng", "man slim robe=sky trim=blue accent=blue hair=black "
                         "skin=fair oval almond thin small parted nape scholar "
                         "gown pendant fan stands=rested behind"},
        {"npc_gongshou", "man robe=green trim=brown accent=red hair=umber skin=tan lean sharp "
                         "keen straight curtain nape plain guard feather bound tunic belt bow "
                         "stands=proud belted"},
        // --- villains
        {"npc_xiaolouluo", "man slim robe=brown trim=grey accent=red hair=umber skin=tan lean "
                           "narrow thin broad bare nape bandana stubble rolled tunic belt blade "
                           "held=shoulder stands=easy pointing drawn"},
        {"npc_daoke", "man sturdy robe=black trim=red accent=red hair=black skin=tan square "
                      "sharp thick hooked wild mane plain scar goatee scarf bound tunic belt "
                      "blade held=guard stands=lunging pushing drawn"},
        {"npc_xiongba", "man stout robe=brown trim=red accent=orange hair=umber skin=tan heavy "
                        "open bushy broad bare mane topknot bristles furred apron bound tunic "
                        "belt hammer held=high stands=riding threatening"},
        {"npc_shuifei", "man robe=teal trim=sky accent=blue hair=black skin=dark square narrow thick broad "
                        "cropped none bandana slashed twirled rolled tunic belt spear stands=stepping hip"},
        {"npc_heiyiren", "man robe=black trim=grey accent=purple hair=black skin=light oval "
                         "sharp keen small swept hood masked bound tunic belt sword held=back "
                         "stands=guarding signing drawn"},
        {"npc_wenxiao", "man slim robe=purple trim=orange accent=orange hair=brown skin=fair "
                        "curtain long plain smiling gown sash fan stands=crossing spreading"},
        {"npc_liqianchou", "man robe=ink trim=sky accent=blue hair=white skin=fair curtain loose "
                           "topknot weeping cape gown sash sword held=planted stands=stooped "
                           "leaning drawn"},
        {"npc_wuxiang", "man robe=plum metal=silver trim=grey accent=purple hair=silver "
                        "skin=fair curtain long coronet faceless cape gown sash sword held=high "
                        "stands=stepping pushing drawn"},
        {"npc_fanjiangqiu", "man stout robe=teal trim=sky accent=gold hair=blue skin=dark "
                            "eyes=amber heavy narrow bushy broad bald none plain barbels scales "
                            "rolled tunic belt trident stands=planted spreading"},
        {"npc_duanjianzhu", "man sturdy robe=ink trim=gold accent=gold metal=gold hair=grey "
                            "skin=light eyes=blue square sharp keen straight high loose coronet "
                            "lined goatee embroidered cape gown belt stump held=forward "
                            "stands=proud behind"},
        {"npc_shadaowang", "man sturdy robe=red trim=gold accent=cream metal=gold hair=black "
                           "skin=dark eyes=amber square sharp thick hooked bare mane turban patch "
                           "beard cape bound tunic belt scimitar held=shoulder stands=swaying "
                           "threatening drawn"},
        // --- the roll of heroes
        {"npc_mengsanbei", "man robe=sky trim=blue accent=blue hair=black skin=light lean sleepy "
                           "keen wave tail topknot rosy stubble gown sash sword held=shoulder "
                           "stands=swaying offering fights=swaying"},
        {"npc_mabuting", "man robe=orange trim=black accent=green hair=umber "
                         "skin=tan lean open thick wild tail plain goggles scarf "
                         "bound tunic belt whip stands=stepping waving"},
        {"npc_qianbuduo", "man stout robe=plum trim=gold accent=gold hair=black skin=light round "
                          "narrow arched bare nape cap twirled spectacles closed gown belt abacus "
                          "stands=planted signing"},
        {"npc_zhengyidi", "man robe=straw trim=brown accent=brown hair=grey skin=tan round gentle "
                          "bushy broad bare nape bandana lined beard apron rolled tunic belt "
                          "gourd stands=stooped pointing"},
        {"npc_ningxiaoqiao", "woman robe=pink trim=red accent=red hair=black skin=fair round almond "
                             "thin fringe nape loops sticks blossom dress fan stands=aside lifting"},
        {"npc_zhongwusheng", "man slim robe=jade trim=cream accent=cream hair=silver skin=fair lean "
                             "sleepy level curtain long plain band gown sash zither stands=easy "
                             "folded"},
        {"npc_luchang", "man sturdy robe=grey trim=black accent=red hair=umber skin=tan square "
                        "sharp thick bare nape straw stubble scarf bound tunic belt spear "
                        "held=shoulder stands=stepping belted"},
        {"npc_fengwuhen", "man robe=straw trim=red accent=red hair=umber skin=dark lean sharp "
                          "keen swept hood masked bound tunic belt blade held=hugged "
                          "stands=crossing crossed-arms"},
        {"npc_gusong",
         "man robe=green trim=brown accent=brown hair=white skin=light lean gentle drooping bare loose "
         "topknot lined flowing leaf gown sash sword held=slung stands=straight signing"},
        {"npc_yanmo", "man slim robe=ink trim=cream accent=cream hair=black "
                      "skin=fair oval open soft parted loose topknot brush sooty "
                      "gown pendant book stands=askance signing"},
        {"npc_hubanxian", "man slim robe=purple trim=straw accent=gold hair=grey skin=warm lean "
                          "narrow arched hooked bare nape scholar spectacles goatee gown sash "
                          "crook stands=rested pointing"},
        {"npc_wugeng", "man robe=black trim=blue accent=blue hair=black skin=light square "
                       "sleepy bushy broad cropped none bandana moustache bound tunic belt "
                       "lantern stands=easy hip"},
        {"npc_shenxinghe",
         "man robe=blue trim=gold accent=gold hair=plum skin=fair pointed almond keen straight bare tail "
         "crown downy stars cape gown sash sword held=high stands=guarding behind drawn"},
        {"npc_duqianbei", "man stout robe=red trim=cream accent=cream hair=grey "
                          "skin=warm round gentle bushy broad wild mane plain "
                          "rosy beard gown sash gourd stands=proud offering"},
        {"npc_lengxiang", "woman robe=white trim=blue accent=blue hair=black skin=fair pointed "
                          "narrow level blunt tail topknot drop furred bound tunic belt sword "
                          "held=low stands=aside behind fights=guarding"},
        {"npc_baichangsheng",
         "man robe=cream trim=red accent=red hair=white skin=light oval open keen swept tail topknot flowing "
         "gown sash sword held=beside stands=stepping signing fights=lunging"},
        {"npc_changwudi", "man sturdy robe=purple trim=black accent=purple hair=black skin=warm "
                          "square sharp thick high loose coronet goatee armour cape bound tunic "
                          "belt hammer held=shoulder stands=riding threatening"},
        {"npc_saodi", "man slim robe=grey trim=grey accent=brown hair=white skin=tan round "
                      "gentle drooping bald none plain lined beads goatee rolled gown belt "
                      "broom stands=stooped leaning"},
        // --- beasts
        {"npc_lang", "beast=wolf robe=blue"},
        {"npc_yuan", "beast=ape robe=sky"},
        {"npc_yuanwang", "beast=apeking robe=blue"},
        {"npc_jiguanren", "beast=machine robe=gold"},
        {"npc_shishi", "beast=lion robe=jade"},
        {"npc_tieniu", "beast=ox robe=red"},
        {"npc_mang", "beast=python robe=jade"},
        {"npc_huoya", "beast=crow robe=red"},
        {"npc_shaxie", "beast=scorpion robe=gold"},
        {"npc_jiao", "beast=dragon robe=blue"},
    };
    // Handed out by reference, because wordsOf() calls people() several times in one lookup and
    // compares an iterator from one call with the end from another. That is valid only within one
    // and the same map, and a copy for each call would break it. The map is built on the first
    // call and kept until the program ends, so it is ready even if something asks for it while
    // other static objects are still being set up. The tables below are plain statics and don't
    // have that advantage.
    return PEOPLE;
}

// A hidden family's household: npc_tao_chushi is the cook of the Taos. Each has his work's things and his
// family's colours and features.
static const Words HOUSEHOLD = {
    {"menfang", "man skin=tan heavy bare nape lined stubble bandana bound tunic belt lantern"},
    {"mafu", "man square thick broad bare nape straw stubble scarf rolled tunic belt whip"},
    {"chushi", "man stout cropped none cook moustache apron rolled tunic belt ladle"},
    {"zhangfang", "man slim lean level hooked bare nape cap spectacles goatee closed gown abacus"},
    {"huyuan", "man sturdy square thick straight bare tail guard armour bound tunic belt blade"},
    {"guanjia", "man bare nape winged whiskers closed gown pendant book behind"},
    {"gongzi", "man slim lean keen straight bare tail crown downy fan gown embroidered sash"},
    {"xiaojie", "woman curtain rosy tassel strands dress shawl"},
    {"jiazhu", "man hair=white lined flowing drooping coronet cape gown embroidered sash"}};
// The key is the middle part of a name such as npc_tao_chushi. These words come last in the text
// that wordsOf() puts together, so a setting here is only a default: the stands= of a family gives
// way to the one in HOSTS, and its hair= to the white hair of the jiazhu. Plain words give way to
// nothing and are added to those of the work. A new family needs an entry in HOSTS and GUARDS too,
// since both are read with at(), which throws std::out_of_range for a key that is missing.
static const Words FAMILIES = {{"tao", "stands=easy robe=cream trim=rose accent=pink hair=umber "
                                       "skin=light round gentle blossom gourd"},
                               {"lei", "stands=planted robe=ink trim=gold accent=gold hair=ginger "
                                       "skin=warm square sharp thick wild hammer"},
                               {"ji", "stands=aside robe=grey trim=red accent=red hair=black skin=tan "
                                      "lean sharp keen sooty sword"},
                               {"du", "stands=rested robe=green trim=cream accent=straw hair=brown "
                                      "skin=light oval gentle soft freckles leaf plume"},
                               {"bai", "stands=straight robe=white trim=jade accent=jade hair=silver "
                                       "skin=fair pointed narrow thin flute"},
                               {"shang", "stands=proud robe=gold trim=brown accent=red hair=black "
                                         "skin=light stout round open arched broad furred abacus"},
                               {"sikong", "stands=stepping robe=teal trim=brown accent=gold hair=chestnut "
                                          "skin=warm heavy open level goggles mallet"}};

// How a family's head receives a guest.
static const Words HOSTS = {{"tao", "stands=swaying offering"},
                            {"lei", "held=shoulder stands=riding threatening"},
                            {"ji", "held=planted stands=straight leaning"},
                            {"du", "stands=stooped behind"},
                            {"bai", "stands=crossing signing"},
                            {"shang", "stands=proud belted"},
                            {"sikong", "stands=guarding pointing"}};

// And how his guard carries the sabre.
static const Words GUARDS = {{"tao", "held=low belted"},          {"lei", "held=shoulder hip"},
                             {"ji", "held=planted leaning"},      {"du", "held=slung offering"},
                             {"bai", "held=hugged crossed-arms"}, {"shang", "held=beside hip"},
                             {"sikong", "held=guard pushing"}};

// Finds the words for a name in two steps: first as a whole among people(), then, if it isn't
// there, as a family and a work that are put together from the tables above. An empty string means
// that neither way led to anything. That isn't treated as an error here, and described() then adds
// nothing to the piece. The result is a string of its own and not a reference, because the words
// of a household are joined afresh on each call.
static std::string wordsOf(const std::string& who) {
    // A full name goes first, so a member of a household can be given a look of his own: an entry
    // npc_tao_chushi among PEOPLE would be used instead of the composed one. It would replace it
    // as a whole, with nothing taken over from HOUSEHOLD or FAMILIES, so it has to name everything
    // that the figure needs.
    if (const auto found = people().find(who); found != people().end()) return found->second;
    // Both are the places just behind an underscore. In npc_tao_chushi the underscores stand at 3
    // and 7, so family is 4 and work is 8. A failed find gives npos, the largest size_t, and
    // adding 1 wraps it round to 0, a value that no underscore found could lead to. What stands
    // before the first underscore isn't looked at, so harem_tao_xiaojie and npc_tao_xiaojie would
    // get the same words.
    const size_t family = who.find('_') + 1, work = who.find('_', family) + 1;
    // Names with fewer than two underscores stop here. For npc_lang, were it not among the people,
    // family would be 4 but work 0. The check has to come before the cutting below: with work at 0
    // the length work - 1 - family would wrap round to a huge number, and the rest of the name
    // would be taken for the family.
    if (family == 0 || work == 0) return "";
    // The work is everything behind the second underscore and the family what lies between the
    // two, without the underscore itself: 8 - 1 - 4 = 3 letters, "tao". A further underscore stays
    // in the work, so npc_tao_chushi_2 looks for chushi_2 and finds nothing. A name that ends in
    // its second underscore is no trouble either: substr() may start right at the end and gives an
    // empty string, which isn't a key.
    const auto members = HOUSEHOLD.find(who.substr(work)),
               house = FAMILIES.find(who.substr(family, work - 1 - family));
    // Both halves must be known, for a work without a family would lack its colours, and a family
    // without a work its clothes. It also guards the lines below, which read through both
    // iterators, and that isn't allowed at the end of a map. From here on the family is known to
    // be a key of FAMILIES, which is what the at() calls rely on.
    if (members == HOUSEHOLD.end() || house == FAMILIES.end()) return "";
    // Refers to the key inside HOUSEHOLD and not to the piece cut from the name, which was a
    // temporary and is gone by now. The table is constant and outlives the call, so the reference
    // stays good.
    const std::string& role = members->first;
    // Only the jiazhu and the huyuan have a manner that differs from family to family; for the
    // other works this is empty. The blank is added here because the entries of HOSTS and GUARDS
    // don't end in one, and the last word would otherwise grow together with the "man" that
    // follows. For npc_lei_huyuan this gives "held=shoulder hip ". The entries of GUARDS have no
    // stands=, so a guard keeps his family's, here planted, while a host brings his own.
    const std::string manner = role == "jiazhu"   ? HOSTS.at(house->first) + " "
                               : role == "huyuan" ? GUARDS.at(house->first) + " "
                                                  : "";
    // The order decides who wins, since described() keeps the first value it meets for a setting:
    // manner before work, work before family. For npc_tao_jiazhu the text begins with
    // stands=swaying and hair=white, so the stands=easy and hair=umber of the Taos further on
    // change nothing, while their robe=cream is taken. Turned round, the hosts would stand like
    // the rest of their family, and the menfang would lose his tan skin. Looks aren't weighed
    // against each other but keep this order, so a guard of the Leis has his blade listed before
    // the family's hammer.
    return manner + members->second + " " + house->second;
}

// Fills in a piece with the words of the person it shows. What the piece already brings along has
// precedence: its settings stay as they are, and its looks stay in front of the added ones. It
// works on its own copy, so the caller has to use the result. Calling it again on that result
// leaves the settings alone but adds the same looks a second time, so once for each piece is
// enough.
Piece described(Piece piece) {
    // A piece can show somebody under a different name: with who=npc_wenyu among its settings it
    // gets that person's words, whatever piece.name says. Without the setting its own name is
    // looked up. The setting isn't taken out afterwards and stays in the piece that is returned.
    const auto who = piece.settings.find("who");
    // The name is settled and the words are fetched before the loop starts to change the settings,
    // so nothing found in the words can lead to another person halfway through. The stream holds
    // its own copy of the text. For a name that nobody has, the text is empty, the loop doesn't
    // run once, and the piece comes back as it was given, without an error.
    std::istringstream words(wordsOf(who == piece.settings.end() ? piece.name : who->second));
    // Reading with >> takes any run of blanks as one gap, so a double blank in a table does no
    // harm, but a value can't contain one. A word is cut at its first '=': near=leaning becomes
    // the setting near with the value leaning, while the bare leaning behind it goes to the looks,
    // and the two don't touch each other. emplace() leaves a setting that exists as it is, and the
    // order of precedence in wordsOf() rests on that; assigning with [] would let the last value
    // win and override the caller's. Looks aren't checked for repeats: npc_lei_huyuan gets square
    // and thick twice, once from the work and once from the family.
    for (std::string word; words >> word;)
        if (const size_t equals = word.find('='); equals != std::string::npos)
            piece.settings.emplace(word.substr(0, equals), word.substr(equals + 1));
        else
            piece.looks.push_back(word);
    // Being a parameter taken by value, the piece is moved out here and not copied, so the looks
    // and settings gathered above aren't duplicated on the way back.
    return piece;
}
