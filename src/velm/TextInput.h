#pragma once
#include "velm/Label.h"
#include "velm/TextEditor.h"

class Image;
struct Input;
class Window;
enum class Key : int32_t;

// A field to type into. A tap gives it the keyboard, until something else is tapped.
class TextInput : public Label {
public:
    explicit TextInput(std::string_view text = {});
    void receive(const UIMouseEvent& event) override;
    using Label::text;
    void text(std::string_view text) override { show(text); }  // what is read out of it is data
    void show(std::string_view text) override;
    void removedFromStage() override { blur(); }

    // Who listens hears "change" after each change, and "focusIn" and "focusOut".
    void focus();
    void blur();
    static TextInput* focused();
    // What was typed. False when nobody types, so that the keys are the game's.
    static bool handle(const Input& input);
    static inline Window* window = nullptr;  // has the keyboard and the clipboard

    const std::string& restrict() const { return editor_.restrict; }
    void restrict(std::string_view characters) { editor_.restrict = characters; }  // "0-9a-z", or "^ " for all others
    int maxChars() const { return editor_.maxChars; }
    void maxChars(int count) { editor_.maxChars = count; }
    bool asPassword() const { return asPassword_; }
    void asPassword(bool on);
    void multiline(bool on) { editor_.multiline = on; }
    // For the key Enter, which otherwise ends the typing, or a line.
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
    void mark(size_t from, size_t to, double thick);
    Image& makeMark();
    void blink();
    void openKeyboard() const;

    Callback enter_;
    Image& caret_;
    std::vector<Image*> marks_;  // behind the selection, or under what an input method composes
    std::u32string composing_;
    double left_ = 0, top_ = 0;  // what is scrolled out
    bool asPassword_ = false, editable_ = true;
    bool isTyped_ = false;  // what a player wrote isn't put into other words
};
