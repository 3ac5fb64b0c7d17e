/*
 * Marks the titles of a window with letters and digits in passes, fixed words before free choices.
 * Each pass adds what it used to the set of taken ones, which the next starts from. The free
 * choices pass over a title that already has a mark.
 */
#include "tools/compiler/letters.h"

#include "kt4/base/text.h"
#include "kt4/forms/look.h"

#include <algorithm>
#include <cctype>
#include <functional>

namespace compiler {

// 0 when the title has no mark.
static char letter_of(const std::string& title)
{
    return static_cast<char>(forms::caption(title).access);
}

// With S taken, 'Stampa' becomes 'S&tampa'. When no letter from A to Z is left in it, the title
// stays unmarked and can get a digit later.
void give_access_letter(std::string& title, std::set<char>& taken)
{
    for (std::size_t i = 0; i < title.size() && !letter_of(title); ++i) {
        const auto letter = static_cast<char>(std::toupper(static_cast<unsigned char>(title[i])));
        if (letter >= 'A' && letter <= 'Z' && taken.insert(letter).second)
            title.insert(i, "&");
    }
}

// The title is asked before the set, so a marked one uses up no digit. 'Note' becomes 'Note&1'.
static void give_digit(std::string& title, std::set<char>& taken)
{
    for (const char digit : std::string_view("1234567890"))
        if (!letter_of(title) && taken.insert(digit).second)
            title += {'&', digit};
}

AccessLetters::AccessLetters(const Node& words, const std::vector<forms::StoredMenu::Item>& menus)
{
    for (const Node& word : words.list()) {
        const std::string& title = word.text();
        (is_digit(letter_of(title)) ? numbered_words : marked_words)
            .emplace(forms::caption(title).text, title);
    }
    for (const auto& menu : menus)
        reserved.insert(letter_of(menu.title));
    // Chiudi must be among the marked words, or at() throws.
    reserved.insert(letter_of(marked_words.at("Chiudi")));  // it takes the place of Annulla
}

static std::vector<forms::Button>& buttons_of(forms::WindowObject& group)
{
    return std::get<forms::ButtonsData>(group.data).buttons;
}

// Sets that take turns in one place, as the pages of a card's types do, may share their letters: each begins
// with those that were taken before.
template <class Give>
static void in_turns(std::vector<forms::WindowObject*> groups, std::set<char>& taken, Give give)
{
    const auto takes_turns = [](const forms::WindowObject* group) {
        return (group->flags & forms::object_flag::hidden)
            || std::get<forms::ButtonsData>(group->data).kind == forms::ButtonKind::tab;
    };
    // Sets shown together go first and add to `taken`; the others all start from the result. If a
    // shown set has S, two that take turns may both use A but not S. Sharing ends with the pass,
    // as `taken` then holds everything.
    std::ranges::stable_partition(groups, std::not_fn(takes_turns));
    std::set<char> all = taken;
    for (forms::WindowObject* group : groups) {
        std::set<char> own = taken;
        for (forms::Button& button : buttons_of(*group))
            give(button.title, own);
        all.insert(own.begin(), own.end());
        if (!takes_turns(group))
            taken = own;
    }
    taken = all;
}

void AccessLetters::give(BuiltWindow& window) const
{
    std::vector<forms::WindowObject*> pages, groups;
    for (forms::WindowObject& object : window.descriptor.objects)
        if (const auto* data = std::get_if<forms::ButtonsData>(&object.data))
            (data->kind == forms::ButtonKind::tab ? pages : groups).push_back(&object);
    std::ranges::stable_partition(groups, [](forms::WindowObject* group) {  // the window's verb chooses first
        return std::ranges::count(buttons_of(*group), forms::ButtonLook::primary, &forms::Button::look) > 0;
    });
    std::set<char> taken = reserved;
    const auto given_by = [this](const std::map<std::string, std::string>& words) {
        return [this, &words](std::string& title, std::set<char>& own) {
            // Reserved letters are taken from the start, so without the first test Chiudi could
            // never get its own.
            if (const auto word = words.find(title); word != words.end())
                if (const char letter = letter_of(word->second);
                    reserved.contains(letter) || !own.contains(letter))
                    title = word->second;
            own.insert(letter_of(title));
        };
    };
    // Were free choices made first, a button could use the letter that a fixed word needs. Pages
    // choose digits before the buttons that are still unmarked.
    in_turns(groups, taken, given_by(marked_words));
    in_turns(groups, taken, give_access_letter);
    in_turns(pages, taken, give_digit);
    for (auto& [number, form] : window.forms)
        for (forms::FormGroup& group : form.groups)
            if (group.tab)
                give_digit(group.title, taken);
    in_turns(groups, taken, given_by(numbered_words));
    in_turns(groups, taken, give_digit);
}

}
