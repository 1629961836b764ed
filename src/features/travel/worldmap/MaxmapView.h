#pragma once
#include "gamedata/Cell.h"
#include "velm/UILoader.h"
#include "worldmapUI.h"

#include <map>

// The scene from above: who and what is where, the player, and the way that he is on. A tap leads him there.
class MaxmapView : public worldmapUI {
public:
    MaxmapView();
    void addedToStage() override { setBitdata(); }

private:
    void setBitdata();
    void showGround();
    void addMarks();
    Image& mark(std::string_view skin, Cell cell);
    void addName(const std::string& text, const Image& mark, std::vector<Rectangle>& taken);
    void resechJY();
    void setBossState(int32_t boss, int32_t lives);
    void mouseClick();
    void playerMove();
    void AddPlayerMoveShap(const std::vector<Cell>& path);
    void PlayerCanelMove();
    void useHui(int32_t item);
    MapPoint onMap(MapPoint place) const;

    UIBase3D& mapcon_ = addOver<UIBase3D>(maskimg);
    UILoader& mapbit_ = mapcon_.add<UILoader>();
    UIBase3D& marks_ = mapcon_.add<UIBase3D>();
    UIBase3D& way_ = mapcon_.add<UIBase3D>();
    std::map<int32_t, Image*> bosses_;  // their marks
    Image& player_ = mapcon_.add<Image>("png.comp.myjiantou");
    int32_t thisScence_ = 0;
    int needShift_ = 0;                  // steps since the last dot of the way went
};
