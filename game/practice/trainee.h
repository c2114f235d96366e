#pragma once

#include "game/partners/partner_tables.h"

// A partner as the practice rooms know him: who he is, and how far he has come.
struct Trainee {
    // The server's number; 0 is nobody.
    int64_t id = 0;
    int fatherId = 0;
    int level = 1, quality = 1;
    // All that he has ever learned.
    double exps = 0;

    const BasePartner& getBase() const { return PartnerTables::getCharacterData(fatherId); }
    int getStars() const { return getBase().stars; }
};

// How far practice takes somebody, by the partners' levels and that of the team.
namespace TraineeLevels {

// What somebody of so many stars has learned when he can learn no more, as long as the team doesn't rise.
double getFullExpsFromTeamLevel(int stars);
bool canGain(const Trainee& trainee);
// The level that so much experience reaches from the present one: that, or the next.
int getPartnerLv(double exps, int level, int stars);
// Gives him that level: whoever was full rises as soon as the team does, before the server says so.
void correct(Trainee& trainee);
// How much of his level is behind him.
struct Progress {
    double myExp = 0, needExp = 0;
};
Progress getRelativeExp(const Trainee& trainee);

} // namespace TraineeLevels
