#include "game/lineup/embattle_list_role.h"

#include "engine/engine.h"
#include "game/partners/looks.h"
#include "game/partners/partner_tables.h"
#include "game/stage/display.h"

// The part of a half-length picture that shows the face, as parts of its height from the top.
static constexpr float FACE_TOP = 0.24f, FACE_HEIGHT = 0.31f;

static constexpr float STAR = 25;

static void showFace(Widget& widget, const std::string& file) {
    Frame picture = engine().pictures.find(file);
    if (!picture.texture) return;
    const Size all = picture.size(), room = widget.getSize();
    picture.rect.y += all.height * FACE_TOP;
    picture.rect.height = all.height * FACE_HEIGHT;
    const float width = std::min(all.width, picture.rect.height * room.width / room.height);
    picture.rect.x += (all.width - width) / 2;
    picture.rect.width = width;
    auto* face = widget.add<Sprite>(picture);
    face->setSize({width * room.height / picture.rect.height, room.height});
    face->setPosition(room.width / 2, room.height / 2);
}

EmbattleListRole::EmbattleListRole(const LineUpMember& member)
    : BaseView(moduleName, Record{{"id", member.id}, {"fatherid", member.fatherid}}) {
    loadLayout("embattleRow");
    const BasePartner& base = PartnerTables::getCharacterData(member.fatherid);
    if (const std::string bar = PartnerTables::getQualityImg(member.quality, 3); !bar.empty())
        setPicture("quality", "#" + bar);
    if (!base.half.empty()) {
        // The large pictures are read while the list is already there.
        const std::string file = "res/head/" + base.half;
        engine().pictures.load(
            file, lifetime().guard([this, file](const TexturePtr&) { showFace(getWidget("face"), file); }));
    }
    setText("labelLevel", "Lv" + std::to_string(member.level));
    setPicture("imgElement", PartnerLooks::elementGlyph(base.category));
    Node& strip = getWidget("stars");
    strip.addChild(display::getStar(base.stars))
        ->setPosition(strip.getSize().width - STAR * static_cast<float>(base.stars), 0);
    setVisible("tagPlaced", member.isPlaced());
}
