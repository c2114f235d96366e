#pragma once

// In which order the rooms ask for their data when the player enters the game, and on every new day. The
// partners follow them all.
enum class DataTurn {
    Bag,
    Mail,
    Dungeon,
    Story,
    Draws,
    Tasks,
    HeroTrial,
    Practice,
    Arena,
    Raid,
    Friends,
    RewardHall,
    Harem,
    ArenaShop,
    Daily,
    Fund,
    Activities,
    Sect,
    EliteDungeon,
    HeroDungeon,
    Arts,
    DivineEquipment,
    Chat
};

// In which order they work out anew whether something waits for the player.
enum class RedPointTurn {
    Partners,
    Tasks,
    Mail,
    Practice,
    Arena,
    Draws,
    Daily,
    Harem,
    Friends,
    Raid,
    HeroTrial,
    Carnival,
    Bag,
    ArenaShop,
    Sect,
    RewardHall,
    Destiny,
    Dungeon,
    Payment,
    Arts,
    Shops
};
