/*
 * Edits a text by keys, mouse and menu commands, with an anchor and a caret marking the selection
 * between them. key() hands an event on to typing, erasing or moving; typed and pasted characters
 * both end in insert(), which looks for room and asks the check before it replaces the selection.
 * Erasing first selects what should go and then removes the selection. Anchor and caret are set in
 * select() alone, which keeps both within the text. A copy of the first text serves undo, and the
 * answers tell the caller what became of a key.
 */
#include "kt4/forms/edit_field.h"

#include "kt4/base/check.h"
#include "kt4/base/locale.h"
#include "kt4/base/text.h"
#include "kt4/base/windows_text.h"
#include "kt4/forms/definitions.h"

#include <algorithm>

using platform::Key;
namespace modifier = platform::modifier;

// One for all fields. While it is null, type() takes a character as text without asking.
static FieldCommandProc command_procedure = nullptr;

void kt2_set_field_cmd_proc(FieldCommandProc procedure)
{
    command_procedure = procedure;
}

EDFField::EDFField(const EDFRules& rules, std::string_view text, Caret caret)
    : m_rules(rules)
{
    set(text, caret);
    // Copied from m_text and not from the argument, so that it is trimmed and cut alike: undo()
    // compares the two, and an untouched field has to be equal.
    m_entry = m_text;
}

// Leaves m_modified as it is; a caller for whom this is a change sets it afterwards.
void EDFField::set(std::string_view text, Caret caret)
{
    // Trimmed first and cut afterwards, so blanks at the end use up no room. The cut can still
    // leave one: AB CD with a length of 3 becomes "AB ".
    m_text = trim_end(text).substr(0, static_cast<std::size_t>(m_rules.length));
    select(caret == Caret::at_end ? m_text.size() : 0, m_text.size());
    m_lost_beginning = false;
}

void EDFField::select(std::size_t anchor, std::size_t caret)
{
    // Callers may point past the end, as with m_caret + 1 behind the last letter; that becomes the
    // end.
    m_anchor = std::min(anchor, m_text.size());
    m_caret = std::min(caret, m_text.size());
    // A waiting blank belongs to the caret's old place, so it is given up here.
    m_blank_waits = false;
}

static bool in_word(char c)
{
    return kt2isalnum(c) || c == '\'';
}

std::size_t EDFField::word_start(std::size_t at) const
{
    // Separators first, then the word: in "one two" the end, 7, leads to 4, and 4 leads over the
    // blank to 0.
    while (at > 0 && !in_word(m_text[at - 1]))
        --at;
    while (at > 0 && in_word(m_text[at - 1]))
        --at;
    return at;
}

std::size_t EDFField::word_end(std::size_t at) const
{
    // The other way round, the word first and then what follows it: in "one two" 0 leads to 4.
    // Erasing up to there takes the blank along.
    while (at < m_text.size() && in_word(m_text[at]))
        ++at;
    while (at < m_text.size() && !in_word(m_text[at]))
        ++at;
    return at;
}

void EDFField::select_word(std::size_t at)
{
    std::size_t from = std::min(at, m_text.size());
    std::size_t to = from;
    while (from > 0 && in_word(m_text[from - 1]))
        --from;
    while (to < m_text.size() && in_word(m_text[to]))
        ++to;
    select(from, to);
}

EDFAnswer EDFField::key(const platform::Event& event)
{
    // Command has to be the only modifier; with shift as well, the next test leaves the key to the
    // caller.
    if (event.key == Key::character && event.letter == U'A' && event.modifiers == modifier::command) {
        select_all();
        return {};
    }
    if (event.key == Key::character && event.modifiers & modifier::command)
        return {EDFAnswer::not_a_key};
    if (event.key == Key::character) {
        // A key whose letter is the comma writes a comma into a number, whatever text it brings.
        // Without any text it stays empty, and type() answers not_a_key.
        const bool is_comma
            = m_rules.content == FieldContent::number && event.letter == U',' && !event.text.empty();
        return type(is_comma ? "," : event.text);
    }
    if (event.key == Key::backspace || event.key == Key::remove)
        return erase(event.key, event.modifiers);
    return {move(event.key, event.modifiers) ? EDFAnswer::taken : EDFAnswer::not_a_key};
}

bool EDFField::move(Key key, unsigned modifiers)
{
    const bool words = modifiers & modifier::command;
    const bool extends = modifiers & modifier::shift;
    // A plain arrow over a selection goes to the selection's edge instead of one letter on from
    // the caret.
    const bool collapses = m_caret != m_anchor && !extends && !words;
    std::size_t to = 0;
    switch (key) {
    case Key::left:
        // The comparison yields 0 at the beginning, which keeps the unsigned position from
        // wrapping round.
        to = collapses ? selected_from() : words ? word_start(m_caret) : m_caret - (m_caret > 0);
        break;
    case Key::right:
        to = collapses ? selected_to() : words ? word_end(m_caret) : m_caret + 1;
        break;
    case Key::home:
        to = 0;
        break;
    case Key::end:
        to = m_text.size();
        break;
    default:
        return false;
    }
    select(extends ? m_anchor : std::min(to, m_text.size()), to);
    return true;
}

EDFAnswer EDFField::erase(Key key, unsigned modifiers)
{
    // Has to come before the other cases, which would turn this key into a selection to remove.
    if (key == Key::backspace && modifiers & modifier::command)
        return {undo() ? EDFAnswer::taken : EDFAnswer::nothing_to_delete};
    if (key == Key::backspace && modifiers & modifier::shift)
        select_all();
    else if (m_caret == m_anchor && key == Key::backspace)
        select(m_caret - (m_caret > 0), m_caret);
    else if (m_caret == m_anchor)
        select(m_caret, modifiers & modifier::command ? word_end(m_caret) : m_caret + 1);
    return {remove_selection() ? EDFAnswer::taken : EDFAnswer::nothing_to_delete};
}

// The year of 2027-03, which no day has, or the name of set-26.
static bool begins_month(std::string_view text)
{
    // Digits of equal length compare like numbers: 2027 ends in 27, which is no month, while 1503
    // may be a day and a month.
    const bool is_year = text.size() == 4 && std::ranges::all_of(text, is_digit) && text.substr(2) > "12";
    return is_year || (!text.empty() && kt2isalpha(text.front()));
}

// Only a whole value can become another one: 15-03-2010 isn't the day before the 15th, nor 2027-03 that of a
// day. In a word a letter is one of its own, and over a figure it begins one.
bool EDFField::takes_command(char c) const
{
    if (m_rules.content == FieldContent::text)
        return true;
    // A minus is a command in an empty field or behind a whole date. Behind 15 or 15-03 it still
    // separates; behind 15-03-2010 or 150310 it is a command.
    if (m_rules.content == FieldContent::date)
        return c != '-' || m_text.empty()
            || (m_text.size() > 2 && std::ranges::count(m_text, '-') != 1 && !begins_month(m_text));
    const bool is_figure = std::ranges::any_of(m_text, is_digit)
        && m_text.find_first_not_of("0123456789-.,") == std::string::npos;
    // With 250 and the caret behind it, a letter may be a command. With 250 selected it is not
    // asked about and goes to the check as text.
    return is_figure && (selected_from() == m_text.size() || !kt2isalpha(c));
}

EDFAnswer EDFField::type(std::string_view utf8)
{
    EDFAnswer answer {EDFAnswer::not_a_key};
    const std::string characters = from_utf8(with_known_letters(std::string(utf8)), &answer.letters);
    if (!answer.letters.empty())
        answer.kind = EDFAnswer::refused;
    for (const char c : characters) {
        // Unsigned, since accented letters would otherwise arrive as negative numbers.
        const int number = command_procedure && takes_command(c)
            ? command_procedure(m_rules.check >> 8, static_cast<unsigned char>(c))
            : 0;
        // The low 16 bits decide whether there is a command, but the caller gets the whole number.
        // Characters of the same text inserted before it stay, and those behind it are dropped.
        if (number & 0xFFFF) {
            m_modified = true;
            return {EDFAnswer::command, number, {}};
        }
        answer = insert(c);
        if (answer.kind != EDFAnswer::taken)
            break;
    }
    return answer;
}

EDFAnswer EDFField::insert(char c)
{
    int taken = static_cast<unsigned char>(c);
    if (m_rules.flags & forms::field_flag::capitals)
        taken = static_cast<unsigned char>(kt2toupper(taken));
    // The selection will make room, so it doesn't count: 10 characters of 10 with 3 selected leave
    // space for 3.
    if (m_text.size() - (selected_to() - selected_from()) >= static_cast<std::size_t>(m_rules.length))
        return {fits_completed(static_cast<char>(taken)) ? EDFAnswer::taken : EDFAnswer::full};
    // The signs between the parts of a date go in without being asked about. Otherwise the check
    // may put another character in place of the typed one, or refuse it with 0 or less.
    const bool separates_date = m_rules.content == FieldContent::date && (c == '/' || c == '.' || c == '-');
    if (!separates_date)
        taken = CKFieldByChar(m_rules.check & 0xFF, 0, 0, taken);
    if (taken <= 0)
        return {EDFAnswer::refused};
    // Not before the check has agreed, so that a refused character leaves the selected text
    // standing.
    remove_selection();
    m_text.insert(m_caret, 1, static_cast<char>(taken));
    select(m_caret + 1, m_caret + 1);
    m_modified = true;
    return {};
}

// What the check takes away on leaving leaves its room at once: the IT before a VAT number, or the beginning
// of a document's number that goes on. A blank behind that one is part of it only once something follows.
bool EDFField::fits_completed(char c)
{
    const bool keeps_end = CKKeepsBlanks(m_rules.check >> 8);
    // Counted from the end, because the adjustment may shorten the beginning. With a length of 11,
    // IT123456789 and a 0 behind it become 1234567890 if the IT goes, and the caret stands at 10.
    const std::size_t behind_caret = m_text.size() - m_caret;
    std::string whole = m_text;
    whole.insert(m_caret, m_blank_waits ? std::string {' ', c} : std::string {c});
    CKFieldAdjust(m_rules.check >> 8, whole);
    if (m_rules.content != FieldContent::text || whole.size() > static_cast<std::size_t>(m_rules.length))
        return false;
    if (keeps_end && behind_caret > 0)
        return false;
    // Nothing is stored yet, as set() would trim this blank away. The next character brings it
    // along.
    if (keeps_end && c == ' ') {
        m_blank_waits = true;
        return true;
    }
    set(whole, Caret::at_end);
    const std::size_t caret = m_text.size() - std::min(behind_caret, m_text.size());
    select(caret, caret);
    m_modified = true;
    // After set(), which clears it.
    m_lost_beginning = keeps_end;
    return true;
}

bool EDFField::undo()
{
    // Compares texts and not m_modified, so typing that led back to the same text leaves nothing
    // to undo.
    if (m_text == m_entry)
        return false;
    set(m_entry, Caret::selects_all);
    m_modified = false;
    return true;
}

std::string EDFField::selection() const
{
    const std::size_t length = selected_to() - selected_from();
    // Copying and cutting go through here too, so a masked field puts stars on the clipboard.
    if (m_rules.flags & forms::field_flag::masked)
        return std::string(length, '*');
    return m_text.substr(selected_from(), length);
}

bool EDFField::remove_selection()
{
    if (m_caret == m_anchor)
        return false;
    m_lost_beginning = false;
    const std::size_t from = selected_from();
    m_text.erase(from, selected_to() - from);
    select(from, from);
    m_modified = true;
    return true;
}

EDFAnswer EDFField::edit(int command)
{
    // Fetched before cutting removes it.
    const std::string selected = selection();
    const bool copies = command == field_edit::cut || command == field_edit::copy;
    if (copies && !selected.empty())
        platform::set_clipboard_text(to_utf8(selected));
    bool done = false;
    if (command == field_edit::paste)
        return paste(platform::clipboard_text());
    if (command == field_edit::undo)
        done = undo();
    else if (command == field_edit::copy)
        done = !selected.empty();
    else if (command == field_edit::cut || command == field_edit::clear)
        done = remove_selection();
    return {done ? EDFAnswer::taken : EDFAnswer::not_a_key};
}

// One word, whatever parts its digits.
static bool is_figure(std::string_view text)
{
    // Also true of an empty text, where selecting all selects nothing.
    return text.find_first_not_of("0123456789.,+-%") == text.npos;
}

bool EDFField::click(const platform::Event& event, std::size_t at)
{
    constexpr std::uint32_t soon = 30;  // ticks
    if (event.kind == platform::EventKind::mouse_up)
        return std::exchange(m_selecting, false);
    if (event.kind == platform::EventKind::mouse_move) {
        if (m_selecting)
            select(m_anchor, at);
        return m_selecting;
    }
    // The third click arrives as a single one, soon after a double click. The time is set to 0 on
    // any other press, so a fourth click counts as the first again.
    const bool third = event.clicks == 1 && m_word_tick && platform::ticks() - m_word_tick < soon;
    m_word_tick = event.clicks == 2 ? platform::ticks() : 0;
    if (third || (event.clicks == 2 && is_figure(m_text)))
        select_all();
    else if (event.clicks == 2)
        select_word(at);
    else
        select(event.modifiers & modifier::shift ? m_anchor : at, at);
    // Dragging starts from a single click; after a double one, a small movement of the mouse would
    // spoil the chosen word.
    m_selecting = event.clicks == 1 && !third;
    return true;
}

std::string forms::masked(std::size_t letters)
{
    std::string text;
    while (letters--)
        text += "•";
    return text;
}

std::string EDFField::shown(std::size_t letters) const
{
    // Cut while a letter is still one byte, since in UTF-8 the cut could split one.
    return m_rules.flags & forms::field_flag::masked ? forms::masked(letters)
                                                     : to_utf8(std::string_view(m_text).substr(0, letters));
}

// Banks' pages and PDF files have longer signs for it.
static std::string with_plain_minus(std::string_view utf8)
{
    std::string text(utf8);
    for (const std::string_view sign : {"\u2212", "–"})
        if (const std::size_t at = text.find(sign); at != text.npos)
            text.replace(at, sign.size(), "-");
    return text;
}

// Without the points of thousands, blanks, currency signs and line ends. Nobody writes thousands as 0.125.
// What a rate's points are shows when it is whole.
static std::string plain_number(std::string_view text, bool is_exchange_rate)
{
    const auto digits_from = [&](std::size_t at) {
        std::size_t count = 0;
        while (at + count < text.size() && is_digit(text[at + count]))
            ++count;
        return count;
    };
    // Without any other sign before it, npos + 1 is 0 and all the places before count as digits.
    const auto digits_before
        = [&](std::size_t at) { return at - (text.substr(0, at).find_last_not_of("0123456789") + 1); };
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const bool number = is_digit(text[i]) || text[i] == '-' || text[i] == ',';
        // In 1.250,00 the point has one digit before and three behind, so it goes: 1250,00. In
        // 12.50 and 1234.567 it is the decimal point, and in 0.125 too, as no digit but 0 precedes
        // it.
        const bool parts_thousands = !is_exchange_rate && digits_before(i) <= 3 && digits_from(i + 1) == 3
            && plain.find_first_of("123456789") != plain.npos;
        const bool point = text[i] == '.' && !parts_thousands;
        // Letters stay, so that insert() can put them to the check instead of quietly making
        // another number.
        if (number || point || kt2isalpha(text[i]))
            plain += point && !is_exchange_rate ? decimal_separator() : text[i];
    }
    return plain;
}

EDFAnswer EDFField::paste(std::string_view utf8)
{
    EDFAnswer answer;
    std::string text;
    if (m_rules.content == FieldContent::number) {
        text = plain_number(from_utf8(with_plain_minus(utf8)), m_rules.is_exchange_rate);
    } else {
        // A text of line ends alone becomes empty, as npos + 1 is 0, and is refused below.
        const std::string_view copied = utf8.substr(0, utf8.find_last_not_of("\r\n") + 1);
        text = from_utf8(with_known_signs(std::string(copied)), &answer.letters);
        std::ranges::replace_if(text, kt2isspace, ' ');  // web pages are full of firm ones
        if (!CKKeepsBlanks(m_rules.check >> 8))          // codes, and dates too, are often printed in groups
            std::erase(text, ' ');
        else if (selected_from() == 0 && selected_to() == m_text.size())
            text = trim(text);
    }
    // Decided before the selection is removed, so that such a paste leaves the field as it was.
    if (!answer.letters.empty() || text.empty()) {
        answer.kind = EDFAnswer::refused;
        return answer;
    }
    remove_selection();
    for (const char c : text) {
        answer = insert(c);
        // Names the character that stopped the paste; those before it remain in the field.
        if (answer.kind == EDFAnswer::refused)
            answer.letters = to_utf8({&c, 1});
        if (answer.kind != EDFAnswer::taken)
            break;
    }
    return answer;
}
