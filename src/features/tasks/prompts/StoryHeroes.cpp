/*
 * Places the heroes among whom the player chooses during a story task. gather() adds a figure for
 * each hero listed for the player's gender, unless its id is already present. Each figure then
 * asks isChoosing() in its own frame script, so its stance follows the state of the task without a
 * further call.
 */
#include "features/tasks/prompts/StoryHeroes.h"

#include "animations/AnConst.h"
#include "base/random.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/TaskDataManager.h"
#include "world/entities/ClinetAnimal.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"

namespace {

using Task = TaskTrackItemVO;

constexpr int64_t firstId = 9000;  // those of the server are larger

// Looks at the player as long as he may be chosen.
class StoryHero : public Animal {
public:
    using Animal::Animal;

protected:
    void subFrameScript() override {
        bool isAsked = session<StoryHeroes>().isChoosing();
        // The exchange stores the new state and yields the old one, so the action is set only when
        // the state changes.
        if (std::exchange(offers_, isAsked) != isAsked) setAction(isAsked ? AnConst::ATTACK : AnConst::STAND);
        if (!isAsked) return;
        int direction = MapUtil::getDirection(pathPosition, avatar().pathPosition);
        if (direction && direction != Dir()) Dir(direction);
    }

private:
    bool offers_ = false;  // and shows what he is able to
};

}  // namespace

bool StoryHeroes::isChoosing() const {
    const Task* task = session<TaskDataManager>().getTruckTask();
    return MapUtil::here() == HeroMapId && task && task->tState < Task::DELIVER && task->isSuperTask("yingxiong");
}

// Returns false only if the task has reached DELIVER. Without a task it returns true but adds
// nobody. The pets are removed in both cases.
bool StoryHeroes::gather(const Value& talk) {
    session<ClientPets>().removeClientAnimal();  // he chooses others
    auto& things = session<ThingSprite>();
    const Task* task = session<TaskDataManager>().getTruckTask();
    if (!task) return true;
    if (task->tState == Task::DELIVER) return false;
    const Value& heroes = talk["client_monster"][myself().gender - 1];
    for (int i = 0; i < static_cast<int>(heroes.size()); ++i) {
        if (things.getThing({AnKind::T_THING, firstId + i})) continue;
        auto data = std::make_shared<AnData>();
        data->dir = static_cast<int8_t>(1 + chance() * 8);
        // The index ties the values together: for i = 2 the hero gets id 9002, faction 3 and the
        // third cell.
        data->kind = AnKind::C_MONSTER, data->id = firstId + i, data->cid = heroes[i].i(), data->faction = i + 1;
        const Value& cell = talk["monster_pos"][i];
        data->px = static_cast<int16_t>(cell[0].i()), data->py = static_cast<int16_t>(cell[1].i());
        MoreUtil::robot(*data, false);
        data->hp = data->maxhp = 100;
        things.addThing(make<StoryHero>(data));
    }
    return true;
}
