/*
 * Names the numbers by which the rest of the game refers to a module. The same number finds a
 * Module in Rooms::find, marks a lit red point in showRedPoint and travels as the moduleId of
 * goToModule. No two names may therefore share a value: Rooms::find would only ever return the
 * module added first, and both would share one red point. Zero can't be used either, as it stands
 * for a module without a number.
 */
#pragma once

// The numbers of the game's modules, shared with the server and the data tables.
constexpr int MODULE_CHARACTER_LIST = 2004;
constexpr int MODULE_STORY = 2008;
constexpr int MODULE_EMBATTLE = 2011;
constexpr int MODULE_SIGN = 2013;
constexpr int MODULE_QIRI = 2014;
constexpr int MODULE_CHAT = 3000;
constexpr int MODULE_EMAIL = 3004;
constexpr int MODULE_VIP = 5000;
constexpr int MODULE_EQUIPMENT = 7000;
constexpr int MODULE_COPY = 8000;
constexpr int MODULE_FIGHT = 9000;
constexpr int MODULE_HAREM = 10000;
constexpr int MODULE_CATPURE = 10014;
constexpr int MODULE_COPY_ELITE = 10015;
constexpr int MODULE_COPY_HERO = 10016;
constexpr int MODULE_BAG = 11000;
constexpr int MODULE_ARENA = 12000;
constexpr int MODULE_HIDDENFAMILY = 13000;
constexpr int MODULE_XUNLIAN = 14000;
constexpr int MODULE_CARD = 15000;
constexpr int MODULE_SHOP = 16000;
// Where honour, merit and sect contribution are exchanged. Only the client knows these.
constexpr int MODULE_SHOP_ARENA = 16101;
constexpr int MODULE_SHOP_FAMILY = 16102;
constexpr int MODULE_SHOP_GUILD = 16104;
constexpr int MODULE_DAILY = 17000;
constexpr int MODULE_TASK = 17004;
constexpr int MODULE_HERO_TRIAL = 18000;
constexpr int MODULE_CHANG_MONEY = 19000;
constexpr int MODULE_CHANG_POWER = 19001;
constexpr int MODULE_CHANG_JINGLI = 19002;
constexpr int MODULE_FRIEND = 21000;
// The lines aren't sorted by value throughout, so look through all of them before giving a new
// module its number.
constexpr int MODULE_DESTINY = 20018;
constexpr int MODULE_SEKKOKU = 22000;
constexpr int MODULE_GUILD = 23000;
constexpr int MODULE_CARNIVAL = 90000;
constexpr int MODULE_ACTIVITY = 90001;
constexpr int MODULE_PAY = 99999999;
constexpr int MODULE_XIN_FA = 90002;
constexpr int MODULE_REWARD_HALL = 90003;
constexpr int MODULE_EQUIPMENT_SPECIAL = 90004;
constexpr int MODULE_EXPLORE = 90005;
