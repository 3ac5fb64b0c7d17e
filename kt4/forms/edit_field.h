// The text of a field while a person types in it: caret, selection, checks on every key, and the text of the
// entry to go back to. It knows no window; texts are in the program's one-byte characters.
#pragma once

#include "kt4/platform/desktop.h"

#include <cstdint>
#include <string>
#include <string_view>

// What becomes of a key. A command is what the program makes of a character in such fields: a day on,
// thousands.
struct EDFAnswer {
    enum Kind {
        taken = 0,
        not_a_key = 1,
        nothing_to_delete = 2,
        refused = 4,
        full = 8,
        command
    } kind
        = taken;
    int number = 0;            // of the command
    std::string letters = {};  // UTF-8: those that the field can't take
};

// Asked before the check of every character typed behind a whole value: 0, or the number of a command. The
// class is the high byte of the field's check.
using FieldCommandProc = std::int32_t (*)(int command_class, int character);
void kt2_set_field_cmd_proc(FieldCommandProc procedure);

// As the program's menu numbers them.
namespace field_edit {
inline constexpr int undo = 100;
inline constexpr int cut = 101;
inline constexpr int copy = 102;
inline constexpr int paste = 103;
inline constexpr int clear = 104;
}

enum class FieldContent { text, number, date };

struct EDFRules {
    int length = 0;           // most characters
    std::uint16_t flags = 0;  // forms::field_flag
    std::uint16_t check = 0;
    FieldContent content = FieldContent::text;
    bool is_exchange_rate = false;  // whose point is always the comma
};

namespace forms {
std::string masked(std::size_t letters);  // UTF-8
}

class EDFField {
public:
    enum class Caret { selects_all, at_end };

    EDFField() = default;
    EDFField(const EDFRules& rules, std::string_view text, Caret caret);

    const std::string& text() const { return m_text; }
    std::size_t caret() const { return m_caret; }
    std::size_t anchor() const { return m_anchor; }  // the selection's other end
    std::size_t selected_from() const { return std::min(m_caret, m_anchor); }
    std::size_t selected_to() const { return std::max(m_caret, m_anchor); }
    bool modified() const { return m_modified; }
    void set_modified(bool modified) { m_modified = modified; }
    bool lost_beginning() const { return m_lost_beginning; }  // for want of room, by the last key

    void set(std::string_view text, Caret caret);  // not typed: any text, cut to the length
    void select(std::size_t anchor, std::size_t caret);
    void select_word(std::size_t at);
    void select_all() { select(0, m_text.size()); }

    EDFAnswer key(const platform::Event& event);
    EDFAnswer edit(int command);  // with the clipboard; `not_a_key`: there was nothing to do
    // The mouse over a letter: places the caret, chooses a word or all, and selects while it is held. True:
    // it was the text's.
    bool click(const platform::Event& event, std::size_t at);
    std::string shown(std::size_t letters) const;  // the first ones as they are seen, UTF-8
    std::string selection() const;

private:
    bool undo();  // back to the text of the entry
    bool remove_selection();
    // Clears numbers of what only makes them readable. A letter that can't be stored changes nothing; one
    // that the check refuses, or has no room, ends the pasting.
    EDFAnswer paste(std::string_view utf8);
    EDFAnswer type(std::string_view utf8);
    bool takes_command(char character) const;
    EDFAnswer insert(char character);
    bool fits_completed(char character);
    EDFAnswer erase(platform::Key key, unsigned modifiers);
    bool move(platform::Key key, unsigned modifiers);
    std::size_t word_start(std::size_t from) const;
    std::size_t word_end(std::size_t from) const;

    EDFRules m_rules;
    std::string m_text;
    std::string m_entry;
    std::size_t m_caret = 0;
    std::size_t m_anchor = 0;
    bool m_modified = false;
    bool m_lost_beginning = false;
    bool m_blank_waits = false;     // behind a full text, for what may follow
    bool m_selecting = false;       // with the mouse
    std::uint32_t m_word_tick = 0;  // when a double click chose a word
};
