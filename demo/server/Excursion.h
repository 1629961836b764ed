#pragma once
#include "OnCommand.h"
#include "Scene.h"
#include "Server.h"

namespace demo {

// Into a place that is made for one character alone, and back to where he was.
struct Excursion {
    static constexpr const char* saved = "excursion";
    explicit Excursion(Role& role) : role(role) {}
    template <class Stream> void body(Stream& s) { s(scene, back.x, back.y); }

    // `aside`: cells to the right of where one arrives.
    void begin(const std::shared_ptr<Scene>& place, int aside = 0) {
        Player& player = role.get<Player>();
        if (player.scene && player.scene->refills) scene = role.record.sceneId, back = player.cell();
        const Value& cell = place->row()["enter"];
        player.bring(place, {cell[0].i() + aside, cell[1].i()});
    }
    void end() {
        constexpr int32_t isNowhere = -2104;
        if (!scene) throw Refused{isNowhere};
        role.get<Player>().bring(role.server.world.scene(std::exchange(scene, 0)), back);
    }

    // Such places end with the server: who was there then stands where he had come from.
    void breakOff() {
        if (!scene) return;
        PlayerRecord& record = role.record;
        record.sceneId = std::exchange(scene, 0);
        record.px = static_cast<int16_t>(back.x), record.py = static_cast<int16_t>(back.y);
    }

    Role& role;
    int32_t scene = 0;
    Cell back;
};

}  // namespace demo
