#pragma once
#include "velm/Label.h"
#include "velm/TextEditor.h"

class Image;
struct Input;
class Window;
enum class Key : int32_t;

// An input field. A tap gives it the keyboard focus, and a tap on anything else takes the focus away.
class TextInput : public Label {
public:
    explicit TextInput(std::string_view text = {});
    void receive(const UIMouseEvent& event) override;
    using Label::text;
    // Sets the text without the word replacements of HeXie, because the text may be sent to the server.
    void text(std::string_view text) override { show(text); }
    void show(std::string_view text) override;
    void removedFromStage() override { blur(); }

    // Give the field the keyboard focus, and take it away. The field sends UIEvent::focusIn and focusOut, and
    // UIEvent::change after each change by the player.
    void focus();
    void blur();
    static TextInput* focused();  // null when no field has the focus
    // Passes a key or typed text to the focused field. Returns false when there is none: the key then belongs to the
    // game.
    static bool handle(const Input& input);
    static inline Window* window = nullptr;  // for the keyboard and the clipboard

    // The characters that can be typed, such as "0-9a-z". "^ " allows all characters but spaces.
    const std::string& restrict() const { return editor_.restrict; }
    void restrict(std::string_view characters) { editor_.restrict = characters; }
    int maxChars() const { return editor_.maxChars; }
    void maxChars(int count) { editor_.maxChars = count; }
    bool asPassword() const { return asPassword_; }  // the field shows dots
    void asPassword(bool on);
    void multiline(bool on) { editor_.multiline = on; }
    // The callback for the Enter key. Without one Enter begins a new line, or ends the typing in a field with one line.
    void enterHandler(Callback handler) { enter_ = std::move(handler); }
    bool editable() const { return editable_; }
    void editable(bool on);

protected:
    std::string drawn() const override;
    void resized() override;
    TextEditor editor_;

private:
    void pressed(const UIMouseEvent& event);
    void type(const Input& input);
    void press(const Input& input);
    void moveCaret(const Input& input);
    void pressEnter();
    void shortcut(Key key);
    void copy() const;
    void edited();
    void moveLines(int lines, bool select);
    size_t placeAt(double x, double y) const;
    void pointTo(int finger, bool select);
    void select(const UIMouseEvent& event);
    void endSelect();

    void arrange();
    void keepInView(const Rectangle& caret);
    std::vector<Rectangle> linesOf(size_t from, size_t to) const;
    void mark(size_t from, size_t to, double underline);
    Image& makeMark();
    void blink();
    void openKeyboard() const;

    Callback enter_;
    Image& caret_;
    std::vector<Image*> marks_;  // the background of the selection, or the underline of composing_
    std::u32string composing_;   // what an input method shows before the player has chosen a character
    double left_ = 0, top_ = 0;  // how far the text is scrolled
    bool asPassword_ = false, editable_ = true;
    bool isTyped_ = false;  // the player has typed the text, so HeXie doesn't change it
};
