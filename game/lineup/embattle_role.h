#pragma once

#include "engine/scene/node.h"

#include <memory>
#include <optional>
#include <string>

// Somebody who stands in a line-up, or could.
struct LineUpMember {
    // The server's number, by which requests name him. Who is only looked at has none.
    int64_t id = 0;
    int fatherid = 0;
    int level = 0, quality = 0;
    // 1 to 9, or 0.
    int position = 0;
    bool isNpc = false;
    // Whether the player may drag him out of the list: the fallen and the absent only stand there.
    bool canJoin = true;
    // What he has left of his hit points, also in percent, where wounds stay from fight to fight.
    std::optional<int> health{};
    double hp = 0;
    // A small picture at his upper right corner: what else he does at present.
    std::string mark{};

    bool isPlaced() const { return position > 0 && position < 10; }
    bool operator==(const LineUpMember&) const = default;
};

// The figure of one who stands in a line-up, 128 by 128: face, quality, stars, level and element.
class EmbattleRole : public Node {
public:
    static constexpr float SIDE = 128;
    explicit EmbattleRole(const LineUpMember& member);
    // As a list shows him: covered while he stands on the board, grey when he can't take part.
    static std::shared_ptr<EmbattleRole> inList(const LineUpMember& member);

    const LineUpMember member;
    // Shows when his turn comes, counted from 1; 0 shows nothing.
    void showAttackIndex(int attackIndex);
    // From now on he flashes when he completes a bond, or somebody does for him.
    void followBonds();

private:
    void flash(bool hasTriggered);

    int attackIndex = 0;
    Node *tag = nullptr, *mark = nullptr;
};
