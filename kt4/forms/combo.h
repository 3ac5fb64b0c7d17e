// Combo boxes and pop-up menus: one of several texts is chosen, by its first letters or from a list that
// opens over the window. Whoever owns the box paints it, and the open list after everything else.
#pragma once

#include "kt4/forms/letters.h"
#include "kt4/forms/scroll.h"

#include <functional>
#include <string>
#include <vector>

class CMBState {
public:
    // `redraw` hears what the open list covers whenever that has changed.
    explicit CMBState(std::function<void(const Rect& place)> redraw)
        : redraw(std::move(redraw))
    {
    }

    // Texts count from 1; 0 = none is chosen.
    void set_texts(std::vector<std::string> texts);
    void set_choice(int choice);
    void enable(std::uint32_t bits);  // a bit for each of the first 32; the others can always be chosen
    int count() const { return static_cast<int>(texts.size()); }
    int choice() const { return chosen; }
    std::string text() const { return has_text(chosen) ? text_of(chosen) : std::string(); }

    // By the person. False: it can't be chosen, or is chosen already.
    bool choose(int choice);
    bool step(int by);  // to the next one that can be chosen

    bool is_open() const { return !list.empty(); }
    const Rect& list_place() const { return list; }  // empty while closed
    void open(const Rect& box, const Rect& bounds);  // under the box or above it, where there is more room
    void close();

    enum class Answer {
        unused,
        used,
        chosen,  // there is a new choice
        taken,   // the open list closed with its marked text: Return or Tab, which go on
        missed   // no text begins with these letters
    };
    Answer key(const platform::Event& event);
    Answer click(const platform::Event& event);     // while open; `unused`: beside it, and it has closed
    bool turn_wheel(const platform::Event& event);  // false: closed
    void idle();
    void paint(platform::Painter& painter) const;

private:
    bool has_text(int choice) const { return choice >= 1 && choice <= count(); }
    const std::string& text_of(int choice) const { return texts[static_cast<std::size_t>(choice) - 1]; }
    bool can_choose(int choice) const
    {
        return has_text(choice) && (choice > 32 || able & 1u << (choice - 1));
    }
    int next(int from, int direction) const;
    Rect line(int choice) const;
    int line_at(Point at) const;  // 0 = none
    void mark(int choice);
    Answer seek(const std::string& typed);
    Answer key_in_list(const platform::Event& event);

    std::function<void(const Rect&)> redraw;
    std::vector<std::string> texts;
    std::uint32_t able = ~0u;
    int chosen = 0;
    forms::Letters letters;

    Rect box;
    Rect list;
    forms::Scroll scroll;
    int marked = 0;
};
