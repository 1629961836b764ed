// Builds the same screen as screens.cpp with MyGUI, and measures the time from its layout to the first frame. Nothing
// is drawn: the renderer below only counts the vertices.
#include <benchmark/benchmark.h>
#include <MYGUI/MyGUI.h>
#include <MYGUI/MyGUI_DataFileStream.h>
#include <MYGUI/MyGUI_DataMemoryStream.h>

#include <fstream>
#include <map>
#include <memory>
#include <string>

namespace {

// The skins ask for a font source named "font", and Data::getData opens this path for it. The font
// must be installed here.
constexpr const char* font = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";

// Vertices in ordinary memory. MyGUI sets their number, then writes through the pointer from
// lock(), which holds until the next change of size.
struct Buffer : MyGUI::IVertexBuffer {
    std::vector<MyGUI::Vertex> vertices;
    void setVertexCount(size_t count) override { vertices.resize(count); }
    size_t getVertexCount() const override { return vertices.size(); }
    MyGUI::Vertex* lock() override { return vertices.data(); }
    void unlock() override {}
};

// A picture in ordinary memory, so that MyGUI can write glyphs through lock() as it would with a
// real renderer. Nothing reads the pixels here.
struct Texture : MyGUI::ITexture {
    explicit Texture(std::string name) : name(std::move(name)) {}
    const std::string name;
    int width = 64, height = 64;
    std::vector<uint8_t> pixels = std::vector<uint8_t>(64 * 64 * 4);

    const std::string& getName() const override { return name; }
    // The requested format is ignored: a pixel takes four bytes, as getFormat and getNumElemBytes
    // report. A picture of 256 x 128 thus gets 131,072 bytes.
    void createManual(int w, int h, MyGUI::TextureUsage, MyGUI::PixelFormat) override {
        width = w;
        height = h;
        pixels.resize(size_t(w) * size_t(h) * 4);
    }
    void loadFromFile(const std::string&) override {}
    void saveToFile(const std::string&) override {}
    void setShader(const std::string&) override {}
    void destroy() override {}
    void* lock(MyGUI::TextureUsage) override { return pixels.data(); }
    void unlock() override {}
    bool isLocked() const override { return false; }
    int getWidth() const override { return width; }
    int getHeight() const override { return height; }
    MyGUI::PixelFormat getFormat() const override { return MyGUI::PixelFormat::R8G8B8A8; }
    MyGUI::TextureUsage getUsage() const override { return MyGUI::TextureUsage::Static; }
    size_t getNumElemBytes() const override { return 4; }
};

// It is the render manager and its own only target. MyGUI finds it as a singleton, so it must
// exist before Gui is initialised.
struct Renderer : MyGUI::RenderManager, MyGUI::IRenderTarget {
    Renderer() {
        // The reciprocals of the view's size, with which MyGUI turns pixels into fractions of the
        // screen: 640 / 1280 = 0.5. Change them together with `size`.
        info.pixScaleX = 1 / 1280.f;
        info.pixScaleY = 1 / 720.f;
        info.maximumDepth = 1;
        // The skins name this texture, so it has to exist before core.xml is loaded.
        createTexture("skin");
    }
    MyGUI::RenderTargetInfo info;
    MyGUI::IntSize size{1280, 720};
    // Owns the textures; MyGUI gets plain pointers. Creating a name again replaces its texture and
    // ends the old pointer.
    std::map<std::string, std::unique_ptr<Texture>> textures;
    size_t drawn = 0;

    MyGUI::IVertexBuffer* createVertexBuffer() override { return new Buffer; }
    void destroyVertexBuffer(MyGUI::IVertexBuffer* buffer) override { delete buffer; }
    MyGUI::ITexture* createTexture(const std::string& name) override {
        textures[name] = std::make_unique<Texture>(name);
        return textures[name].get();
    }
    // The name belongs to the texture that is destroyed here, so the key is a copy.
    void destroyTexture(MyGUI::ITexture* texture) override { textures.erase(std::string(texture->getName())); }
    MyGUI::ITexture* getTexture(const std::string& name) override {
        // Looks before it uses [], which would enter an empty pointer for an unknown name.
        return textures.count(name) ? textures[name].get() : nullptr;
    }
    const MyGUI::IntSize& getViewSize() const override { return size; }
    MyGUI::VertexColourType getVertexFormat() const override { return MyGUI::VertexColourType::ColourABGR; }
    void setViewSize(int, int) override {}
    void registerShader(const std::string&, const std::string&, const std::string&) override {}
    void begin() override {}
    void end() override {}
    // The sum runs over all frames and is divided by their number only at the end of the
    // benchmark.
    void doRender(MyGUI::IVertexBuffer*, MyGUI::ITexture*, size_t count) override { drawn += count; }
    const MyGUI::RenderTargetInfo& getInfo() const override { return info; }

    void frame() {
        constexpr float seconds = 1 / 60.f;
        onFrameEvent(seconds);
        // With `true`, MyGUI brings its vertices up to date and then passes each batch to
        // doRender.
        onRenderToTarget(this, true);
    }
};

// The parts of a skin that is stretched over a widget: 3 x 3 parts, of which the corners keep their size.
std::string stretchedParts() {
    constexpr struct {
        const char *horizontal, *vertical;  // alignment
        // The sizes 1 + 18 + 1 add up to 20, the width and height of the skin "Plain".
        int start, size;
    } parts[] = {{"Left", "Top", 0, 1}, {"HStretch", "VStretch", 1, 18}, {"Right", "Bottom", 19, 1}};
    std::string xml;
    for (const auto& row : parts)
        for (const auto& column : parts) {
            std::string place;
            // The order is left, top, width, height. The middle column in the top row gives "1 0
            // 18 1 ", aligned "HStretch Top".
            for (int number : {column.start, row.start, column.size, row.size}) place += std::to_string(number) + " ";
            xml += "<BasisSkin type='SubSkin' offset='" + place + "' align='" + column.horizontal + " " + row.vertical +
                   "'><State name='normal' offset='" + place + "'/></BasisSkin>";
        }
    return xml;
}

// Not constant, because the layout is added later and getData looks names up with []. The font has
// glyphs only for the ranges under Codes, so new captions may need new ranges.
std::map<std::string, std::string> files = {
    {"core.xml", R"(<MyGUI type="List"><List file="layer.xml"/><List file="skins.xml"/></MyGUI>)"},
    {"layer.xml", R"(<MyGUI type="Layer"><Layer name="Main" overlapped="true" pick="true"/></MyGUI>)"},
    {"skins.xml", R"(<MyGUI type="Resource">
      <Resource type="ResourceTrueTypeFont" name="Small"><Property key="Source" value="font"/>
        <Property key="Size" value="14"/><Property key="Resolution" value="72"/><Property key="SubstituteCode" value="33"/>
        <Codes><Code range="33 126"/><Code range="19968 20500"/><Code range="21517 21517"/><Code range="23383 23383"/>
        <Code range="25991 25991"/><Code range="26126 26126"/><Code range="30830 30830"/><Code range="35828 35828"/></Codes></Resource>
      <Resource type="ResourceSkin" name="Plain" size="20 20" texture="skin">)" +
                      stretchedParts() + R"(</Resource>
      <Resource type="ResourceSkin" name="Text" size="20 20"><Property key="FontName" value="Small"/>
        <BasisSkin type="SimpleText" offset="0 0 20 20" align="Stretch"><State name="normal" colour="#FFFFFF"/></BasisSkin></Resource>
      <Resource type="ResourceSkin" name="Button" size="20 20" texture="skin"><Property key="FontName" value="Small"/>
        <Property key="TextAlign" value="Center"/>
        <BasisSkin type="SubSkin" offset="0 0 20 20" align="Stretch"><State name="normal" offset="0 0 20 20"/></BasisSkin>
        <BasisSkin type="SimpleText" offset="0 0 20 20" align="Stretch"><State name="normal" colour="#FFFFFF"/></BasisSkin></Resource>
    </MyGUI>)"}};

// Gives MyGUI the files above in place of files on the disk.
struct Data : MyGUI::DataManager {
    MyGUI::IDataStream* getData(const std::string& name) const override {
        if (name == "font") return new MyGUI::DataFileStream(new std::ifstream(font, std::ios::binary));
        std::string& text = files[name];
        // The stream reads the string in place, so the entry mustn't change while the stream is
        // open. MyGUI returns it through freeData.
        return new MyGUI::DataMemoryStream(reinterpret_cast<unsigned char*>(text.data()), text.size());
    }
    void freeData(MyGUI::IDataStream* data) override { delete data; }
    bool isDataExist(const std::string& name) const override { return name == "font" || files.count(name); }
    const MyGUI::VectorString& getDataListNames(const std::string&) const override { return none; }
    const std::string& getDataPath(const std::string& name) const override { return path = name; }
    MyGUI::VectorString none;
    // getDataPath returns a reference, so the name is kept here, until the next call.
    mutable std::string path;
};

// The place is "left top width height" within the parent. The caption goes into the XML as it is,
// so it mustn't contain quotes or markup.
std::string widget(const char* type, const char* skin, const char* place, const std::string& caption) {
    std::string xml = std::string("<Widget type='") + type + "' skin='" + skin + "' position='" + place + "'>";
    if (!caption.empty()) xml += "<Property key='Caption' value='" + caption + "'/>";
    return xml + "</Widget>";
}

// The layout of a screen with 40 groups of a picture, two texts and a button.
std::string fullScreen() {
    std::string xml = R"(<MyGUI type="Layout"><Widget type="Widget" skin="" position="0 0 1280 720" layer="Main">)";
    for (int i = 0; i < 40; ++i) {
        // Eight columns and five rows: group 13 stands at 13 % 8 * 150 = 750 and 13 / 8 * 140 =
        // 140. The last one ends at 1190 x 690, within the screen.
        std::string x = std::to_string(i % 8 * 150), y = std::to_string(i / 8 * 140);
        xml += "<Widget type='Widget' skin='' position='" + x + " " + y + " 140 130'>";
        xml += widget("Widget", "Plain", "0 0 140 130", "");
        xml += widget("TextBox", "Text", "10 10 120 24", "名字 " + x);
        xml += widget("TextBox", "Text", "10 40 120 24", "说明文字");
        xml += widget("Button", "Button", "20 80 100 40", "确定");
        xml += "</Widget>";
    }
    return xml + "</Widget></MyGUI>";
}

// Loads the layout and draws the first frame. The time to remove the screen again isn't measured.
void ScreenWithMyGui(benchmark::State& state) {
    // The log comes first, because the other parts of MyGUI write to it. Its output is turned off
    // so that it doesn't mix with the results.
    MyGUI::LogManager log;
    log.setSTDOutputEnabled(false);
    Renderer renderer;
    Data data;
    MyGUI::Gui gui;
    // Loads layers, font and skins through `data`, before the measurement begins.
    gui.initialise("core.xml");
    files["full.layout"] = fullScreen();
    for (auto _ : state) {
        auto screen = MyGUI::LayoutManager::getInstance().loadLayout("full.layout");
        renderer.frame();
        state.PauseTiming();
        // Without this, the screens would pile up and each frame would draw more than the one
        // before.
        MyGUI::LayoutManager::getInstance().unloadLayout(screen);
        state.ResumeTiming();
    }
    state.counters["vertices"] = benchmark::Counter(double(renderer.drawn), benchmark::Counter::kAvgIterations);
    // Must happen while the renderer and the data still exist, since MyGUI gives its buffers and
    // textures back to them.
    gui.shutdown();
}
// The table of ratios in main.cpp finds this benchmark by its name. After renaming only one of
// them, the comparison would be skipped without a message.
BENCHMARK(ScreenWithMyGui)->Unit(benchmark::kMicrosecond);

}  // namespace
