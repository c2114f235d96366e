#include "game/battle/fight_view.h"
#include "game/battle/motion/plays.h"
#include "game/battle/tuning.h"
#include "game/stage/shader_util.h"

// Half the length of the fighter who comes, cut out, with a light that runs over him.
class FightRoleSkillShow : public MaskNode {
public:
    explicit FightRoleSkillShow(const Fighter& fighter) : MaskNode(cutOut()) {
        portrait = half(fighter);
        light = half(fighter);
        ShaderUtil::doBright(*light, 0.5f);
    }

    // Slides from one place to another, stays and goes back.
    void pass(Vec2 outside, Vec2 inside) {
        constexpr double IN = timeDurZhuijiAnimFadeIn, STAY = timeDurZhuijiAnimStay,
                         OUT = timeDurZhuijiAnimFadeOut;
        setPosition(outside);
        setOpacity(0);
        run(sequence(together(moveTo(IN, inside), fadeIn(IN)), delay(STAY),
                     together(moveTo(OUT, outside), fadeOut(OUT)), removeSelf()));
        const Vec2 home = light->getPosition();
        light->setOpacity(0);
        light->run(sequence(together(moveTo(IN * 2 / 3, home + Vec2{80, 0}), fadeIn(IN * 2 / 3)),
                            together(moveTo(IN / 3, home), fadeOut(IN / 3))));
    }

private:
    static std::shared_ptr<Node> cutOut() {
        auto mask = std::make_shared<Sprite>("#fight/maskSkillRole.png");
        mask->setAnchor(0.5f, 0);
        return mask;
    }
    Sprite* half(const Fighter& fighter) {
        constexpr float WIDTH = 248, LOWER = -59;
        auto* picture = add<Sprite>("res/head/" + fighter.character["half"].text());
        picture->setAnchor(0.5f, 0);
        picture->setPosition(0, LOWER);
        const float scale = WIDTH / std::max(1.f, picture->getSize().width);
        picture->setScale(fighter.camp == Camp::Left ? -scale : scale, scale);
        return picture;
    }

    Sprite *portrait, *light;
};

// A banner with the pursuer's portrait slides in from his side, stays and goes. Gives where it stands.
static Vec2 showBanner(Battlefield& field, const Fighter& pursuer) {
    constexpr double IN = timeDurZhuijiAnimFadeIn, STAY = timeDurZhuijiAnimStay,
                     OUT = timeDurZhuijiAnimFadeOut;
    const bool isLeft = pursuer.camp == Camp::Left;
    const Vec2 place = field.ground->getSpot(pursuer.camp),
               outside{isLeft ? 0 : field.getSize().width, place.y};
    auto* banner = field.overlay->add<FrameAnimation>("commonFight/F_zuijis");
    banner->setScale(isLeft ? -1 : 1, 1);
    banner->setPosition(outside);
    banner->setOpacity(0);
    banner->play("F_zuijis");
    banner->run(sequence(together(moveTo(IN, place), fadeIn(IN)), delay(STAY),
                         together(moveTo(OUT, outside), fadeOut(OUT)), removeSelf()));

    // From the banner's middle, towards the pursuer's side.
    auto beside = [&](Vec2 from, float x, float y) { return from + Vec2{isLeft ? -x : x, y}; };
    constexpr float FOOT = -93;
    field.overlay->add<FightRoleSkillShow>(pursuer)->pass(beside(outside, 42, FOOT), beside(place, 96, FOOT));

    auto* word = field.overlay->add<Sprite>("#fight/fight_zhuiji.png");
    const Vec2 wordOutside = beside(outside, 160, -40), wordInside = beside(place, -130, -40);
    word->setPosition(wordOutside);
    word->setOpacity(0);
    word->run(sequence(together(moveTo(IN * 2 / 3, wordInside), fadeIn(IN * 2 / 3)), delay(STAY),
                       together(moveTo(OUT, wordOutside), fadeOut(OUT)), removeSelf()));
    return place;
}

// The battlefield opens in a growing circle on what lies behind it.
static void openScene(Battlefield& field, Vec2 from) {
    field.ground->setMapsVisible(false);
    field.view.setInterfaceVisible(false);
    auto circle = std::make_shared<Sprite>("res/img/guide/yindao_zhezhaoyuan.png");
    circle->setPosition(from);
    circle->setScale(0.1f);
    circle->run(scaleTo(timeDelayDurMaskShow, 20));
    auto* scene = field.ground->getBackground().add<MaskNode>(circle);
    // Half of its soft rim: a sharp one would show its pixels, large as it grows.
    scene->setThreshold(0.5f);
    // The ground may have moved, the scene stands with the screen.
    scene->setPosition(Vec2{} - field.ground->getPosition());
    auto* depth = scene->add<FrameAnimation>("commonFight/effect_chufa_2");
    const Size screen = field.getSize(), size = depth->getSize();
    // A little larger than the screen, which shakes.
    if (size.width > 0)
        depth->setScale(1.05f * std::max(screen.width / size.width, screen.height / size.height));
    depth->setPosition(screen.width / 2, screen.height / 2);
    depth->play("effect_chufa_2", true);
    field.playEffect(*field.overlay, "commonFight/effect_chufa_2_a", "effect_chufa_2_a", from);
}

// The target of a pursuit is still on stage; if not, he is there at once.
static void findTarget(Battlefield& field, Fighter& target) {
    if (field.defenders.size() == 1 && &field.defenders[0]->fighter == &target) return;
    for (FightRole* figure : std::exchange(field.defenders, {})) {
        figure->leaveState();
        figure->remove();
    }
    field.defenders = {field.ground->getArea(target.camp).add<FightRole>(target)};
    field.defenders[0]->setPosition(field.ground->getSpot(target.camp));
    field.defenders[0]->setOpacity(0);
    field.defenders[0]->run(fadeIn(0.2));
}

Script pursue(Battlefield& field, const FightAction& action) {
    // There is no time for the elements, but they count.
    if (action.elementHit) field.view.calculateSingleHP(*action.elementHit, nullptr);
    if (action.skillReports.empty()) co_return;
    Fighter& target = *action.skillReports[0].target;
    findTarget(field, target);
    if (field.attacker) field.attacker->hideZhuijiFlag();
    field.view.setOnStage({action.executor, &target});
    field.view.showEnergy(*action.executor);

    const Vec2 place = showBanner(field, *action.executor);
    co_await timeDurZhuijiAnimFadeIn;
    field.playEffect(*field.overlay, "commonFight/dazhaoshifa_", "dazhaoshifa_", place);
    co_await timeDelayAfterDazhaoshifa;
    openScene(field, place);
    co_await timeDelayBeforeZhuijiAttack;
    field.defenders[0]->leaveState();
    co_await land(field, action);
}
