// Measures the processor time of changed texts, for each character, compared with Dear ImGui, and of characters that
// are drawn for the first time.
#include "base/text.h"
#include "base/clock.h"
#include "base/files.h"
#include "engine/core/Engine3D.h"
#include "engine/text/TextField.h"
#include "platform/Window.h"

#include <benchmark/benchmark.h>
#ifdef PEERS
#include <imgui.h>
#endif

#include <chrono>

namespace {

constexpr int lines = 100, size = 20;
constexpr const char* texts[] = {"【世界】获得了 Lv.35 青龙偃月刀 x2，战力+12801234",
                                 "【世界】获得了 Lv.36 青龙偃月刀 x3，战力+12801235"};
const auto length = static_cast<int64_t>(characters(texts[0]).size());

struct Scene {
    Window window{"bench", 1280, 720};
    BasicEngine3D engine{1280, 720};
    GameObject3D& screen = engine.newui2.add<GameObject3D>();

    ~Scene() { buryDead(); }
    TextField& add(double y) {
        auto& field = screen.add<TextField>("", "SimSun", size, 0xFFFFFF);
        field.autoSize("left");
        field.y(y);
        return field;
    }
    void draw() {
        CacheTimer::stamp(CacheTimer::time + 17);
        engine.update();
    }
};

// Changes 100 lines of text in each frame.
void ChangingTexts(benchmark::State& state) {
    Scene scene;
    std::vector<TextField*> fields;
    for (int i = 0; i < lines; ++i) fields.push_back(&scene.add(i * 7));
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        for (TextField* field : fields) field->text(texts[frame % 2]);
        scene.draw();
    }
    state.SetItemsProcessed(state.iterations() * lines * length);
}
BENCHMARK(ChangingTexts)->Unit(benchmark::kMicrosecond);

#ifdef PEERS
// Draws the changing texts of the benchmark ChangingTexts with Dear ImGui, to compare the processor time.
void DearImGui(benchmark::State& state) {
    ImGui::CreateContext();
    ImGuiIO& io = ImGui::GetIO();
    io.IniFilename = nullptr;
    io.DisplaySize = {1280, 720};
    io.Fonts->AddFontFromFileTTF("/usr/share/fonts/truetype/wqy/wqy-microhei.ttc", size, nullptr,
                                 io.Fonts->GetGlyphRangesChineseSimplifiedCommon());
    io.Fonts->Build();
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        ImGui::NewFrame();
        ImGui::SetNextWindowSize({1280, 20000});
        ImGui::Begin("bench");
        for (int i = 0; i < lines; ++i) {
            ImGui::SetCursorPosY(i * 7.0f + 30);
            ImGui::TextWrapped("%s", texts[frame % 2]);
        }
        ImGui::End();
        ImGui::Render();
    }
    state.SetItemsProcessed(state.iterations() * lines * length);
    ImGui::DestroyContext();
}
BENCHMARK(DearImGui)->Unit(benchmark::kMicrosecond);
#endif

// Draws 2,500 characters for the first time. The font renders each of them into a texture, so the slowest frame counts.
void NewCharacters(benchmark::State& state) {
    using Time = std::chrono::steady_clock;
    Scene scene;
    TextField& field = scene.add(0);
    field.width(1280);
    field.wordWrap(true);
    field.text("a");
    scene.draw();
    std::string text;
    for (char32_t c = 0x4E00; c < 0x4E00 + 2500; ++c) appendCharacter(text, c);
    field.text(text);
    double slowest = 0;
    for (auto _ : state) {
        auto start = Time::now();
        scene.draw();
        slowest = std::max(slowest, std::chrono::duration<double, std::milli>(Time::now() - start).count());
    }
    state.counters["slowest (ms)"] = slowest;
}
BENCHMARK(NewCharacters)->Unit(benchmark::kMillisecond)->Iterations(20);

}  // namespace
