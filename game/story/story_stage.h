#pragma once

#include "game/story/show_girl.h"

#include <functional>
#include <map>

class NineSlice;

// Where a story is played: the picture of the place, those who are there, and the eye that looks at them. As
// wide as the screen and 720 high. Whoever starts a movement here waits for `done`, which always comes.
class StoryStage : public Node {
public:
    using Done = std::function<void()>;
    explicit StoryStage(Size size);

    // --- The place, a row of the story's scenes

    int getScene() const { return scene; }
    // Shows one at once, or behind clouds that hide the change.
    void showScene(int newScene);
    void changeScene(int newScene, Done done);
    // The place trembles, turns red, or is blinded by light.
    void playShake(int kind);

    // --- Those who are there: story_roles.cpp

    ShowGirl* getRole(int character) const;
    float getPlaceX(int place) const;
    // Where somebody is at home at a place: a still picture is seen whole there.
    Vec2 getHome(const ShowGirl& girl, int place) const;
    // They come in, each in his way; `done` follows when the first has arrived. During a call nobody sees
    // them come.
    void addRoles(const StoryLine& line, Done done);
    ShowGirl& addRole(int character, int place);
    void removeRole(int character);
    // Nobody speaks, and nobody feels anything.
    void rest();
    void move(const StoryLine& line);
    void playAction(const StoryLine& line);
    // They leave the picture, all but one, and return to it.
    void roleOut(int except = 0);
    void roleBack();
    // Something flies at the player and cracks the glass, or at somebody, who sways.
    void throwAtPlayer(const std::string& thing, Done done);
    void throwAt(const StoryLine& line, const std::string& thing, Done done);
    // Nobody is there any more, and the eye is back.
    void clear();

    // --- The eye

    bool isZoomed() const { return zoomed; }
    // Comes near the line's speaker, who is there.
    void scaleRoleBig(const StoryLine& line, Done done);
    void scaleRoleBack(Done done);
    // Comes close to the middle, for whoever stands there alone, and goes back.
    enum Distance { FAR, CLOSE };
    void look(Distance distance, Done done);

    // --- What lies over the place, below everybody

    void setMask(bool on);
    // The mask, with a red rim: somebody is about to fight.
    void showBlackMask();
    void hideBlackMask();

private:
    void playSceneSound() const;
    void tremble();
    void moveEye(float nearer, Vec2 rolesBy, float larger, Vec2 pictureBy, Done done);
    void flash(double wait, double in, double stays, double out);
    void comeOutByCar(ShowGirl& girl, Done done);
    Sprite* addPicture(int newScene);

    const Vec2 middle;
    int scene = 0;
    Node *places, *roles, *lights;
    Sprite* picture = nullptr;
    Node *mask, *warning, *strip;
    std::map<int, ShowGirl*> girls;
    // Keeps the picture as large as the screen.
    float covering = 1;
    // Where the eye wants the picture, and how large.
    Vec2 pictureAt;
    float pictureScale = 1;
    bool zoomed = false;
    ActionHandle trembling;
    Weak<Node> car;
};
