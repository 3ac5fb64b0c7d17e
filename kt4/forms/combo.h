// Combo boxes and pop-up menus: one of several texts is chosen, by its first letters or from a list that
// opens over the window. An editable box also takes what is typed. Whoever owns the box paints it, and the
// open list after everything else.
#pragma once

#include "kt4/forms/edit_field.h"
#include "kt4/forms/letters.h"
#include "kt4/forms/scroll.h"

#include <functional>
#include <string>
#include <vector>

struct PUItem {
    std::string text;
    int father = 0;        // the item before it whose submenu it stands in; 0 = none
    bool submenu = false;  // it can't be chosen, but unfolds its sons
    bool enabled = true;
    bool checked = false;
};

struct CMBState {
    // `changed` hears what the open list covers whenever that has changed; an empty place: the program
    // has changed the box itself.
    explicit CMBState(std::function<void(const Rect& place)> changed)
        : changed(std::move(changed))
    {
    }

    std::function<void(const Rect&)> changed;
    // The item that is also called so; 0 = none. Unless it is set, there are no such names.
    std::function<int(const std::string& letters)> other_name;
    std::vector<PUItem> items;  // counted from 1
    int choice = 0;             // 0 = none; what is typed leaves it
    bool editable = false;
    EDFField editor;  // of an editable box: a chosen text is put there

    bool is_open() const { return !list.empty(); }
    void open(const Rect& box, const Rect& bounds);  // under the box or above it, where there is more room
    void close();
    bool step(int by);  // to the next item that can be chosen; false: there is none
    bool turn_wheel(const platform::Event& event);  // false: closed

    // The list. Lines count from 1 too; while it is closed they are the items that can be stepped through.
    Rect box;
    Rect bounds;
    Rect list;
    std::vector<int> lines;
    int marked = 0;
    int unfolded = 0;  // the innermost item whose submenu is seen
    forms::Scroll scroll;
    forms::Letters letters;
    int before_letters = 0;  // the choice, or the marked item, that they began from
};

enum class CMBAnswer {
    unused,
    used,
    chosen,  // there is a new choice
    taken,   // the open list closed with its marked text: Return or Tab, which go on
    missed   // no text begins with these letters
};

void CMBSet(CMBState& box, std::vector<PUItem> items);
void CMBSet(CMBState& box, const std::vector<std::string>& texts);
void CMBSet(CMBState& box, int choice);
void CMBSet(CMBState& box, std::string_view text);  // an editable one
std::string CMBGet(const CMBState& box);            // the text: what was typed, or the choice's
CMBAnswer CMBKey(CMBState& box, const platform::Event& event);
// On the open list. `unused`: beside it, and it has closed.
CMBAnswer CMBClick(CMBState& box, const platform::Event& event);
void CMBIdle(CMBState& box);
void CMBUpdate(const CMBState& box, platform::Painter& painter);  // the open list

// Into the menu of the item that they follow; 0 = before all others. The choice stays with its text.
void PUAddItems(CMBState& popup, int after, const std::vector<std::string>& texts);
void PUHilite(CMBState& popup, int item, bool enabled);  // WMMessage::enable is for the whole pop-up
void PUCheckItem(CMBState& popup, int item, bool checked);
// The first item of this text, whatever its capitals and accents; 0 = none.
int PUGetOrSearch(const CMBState& popup, std::string_view text);
