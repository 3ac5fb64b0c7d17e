/*
 * Turns what a source writes about a field into a Field, and derives from it the item type, the
 * input check, the widths and the display flags. One table of rules stands behind both halves:
 * reading finds a row by the name in the source, the derived values find it by Kind. The type has
 * to be read before the options, because the masks of 'bits' are measured against the length that
 * the type gave. Bad input ends in refuse on the node it came from, and the code after such a call
 * counts on it not coming back.
 */
#include "tools/compiler/field.h"

#include "kt4/base/text.h"
#include "tools/compiler/conversions.h"

#include <algorithm>
#include <cctype>
#include <map>
#include <set>

namespace compiler {

struct TypeRule {
    std::string_view name;
    Kind kind;
    int length;  // 0: the source gives it
    std::uint16_t item;
    int characters;  // typed and shown; 0: as long as the field
    // The last resort of check_of, after the field's own check and the one for accounts.
    std::uint16_t check;
};

// read_type searches this by name, rule_of by kind, and rule_of takes the first match. Rows that
// share a kind, as qty and row_qty do, must therefore agree in item, characters and check, or the
// later row's values would never be used.
static constexpr TypeRule rules[] = {
    {"text", Kind::text, 0, item_type::text, 0, 0},
    {"code", Kind::code, 0, item_type::text, 0, 0},
    {"int", Kind::integer, 0, item_type::integer, 0, 0x0101},
    {"date", Kind::date, 2, item_type::date, 10, 0x0502},
    {"time", Kind::time, 4, item_type::time, 5, 0x0600},
    {"money", Kind::money, 8, item_type::fixed, 14, 0x0303},
    {"pair", Kind::pair, 16, item_type::raw, 14, 0x0303},
    {"price", Kind::price, 16, item_type::raw, 14, 0x0303},
    {"qty", Kind::quantity, 6, item_type::fixed, 12, 0x0303},
    {"row_qty", Kind::quantity, 6, item_type::fixed, 12, 0x0303},
    {"pct", Kind::percent, 4, item_type::fixed, 6, 0x0303},
    {"yesno", Kind::yes_no, 2, item_type::raw, 3, 0},
    {"list", Kind::list, 2, item_type::raw, list_entry_room, 0},
    {"raw", Kind::raw, 0, item_type::raw, 0, 0},
    {"bits", Kind::bits, 0, item_type::integer, 11, 0x0101},
    {"dec", Kind::decimal, 0, item_type::fixed, 14, 0x0303},
};

static const TypeRule& rule_of(Kind kind)
{
    // The result isn't compared with the end, so a new Kind needs a row in the table before a
    // field can have it.
    return *std::ranges::find(rules, kind, &TypeRule::kind);
}

// Takes the words from left to right; next stands on the first one not yet used. 'code 4 TBRG'
// gives length 4 and archive TBRG. 'list lses' has its 2 bytes from the table, so its second word
// is already the list.
FieldType read_type(const Node& at)
{
    const auto words = at.words();
    // An empty text has no words[0] to look up; it goes straight to the end and is refused like an
    // unknown name.
    const auto* const rule
        = words.empty() ? std::end(rules) : std::ranges::find(rules, words[0], &TypeRule::name);
    if (rule == std::end(rules)) {
        std::string known;
        for (const TypeRule& other : rules)
            add_to_list(known, other.name);
        at.refuse("'" + at.text() + "' is no type; known are " + known);
    }
    FieldType type {rule->kind, rule->length};
    // qty and row_qty give the same kind, so the name must be noted here; nothing later could tell
    // them apart.
    type.in_row = rule->name == "row_qty";
    std::size_t next = 1;
    if (rule->length == 0) {
        // atoi makes 0 of a word without a figure, so 'text', 'text abc' and 'text 0' all meet the
        // same refusal.
        const int length = words.size() > 1 ? std::atoi(words[1].c_str()) : 0;
        if (length <= 0 || length > 4096)
            at.refuse("say how many bytes, as in 'text 40' or 'int 4'");
        type.length = length;
        next = 2;
    }
    if (type.kind == Kind::decimal) {
        if (words.size() < 3 || type.length < 2 || type.length > 8)
            at.refuse("say how many bytes, 2 to 8, and how many decimals: 'dec 8 6'");
        type.decimals = std::atoi(words[next++].c_str());
    }
    // A pair takes 16 bytes unless 8 or 12 follows. Another figure, as in 'pair 10', isn't
    // consumed here and is refused at the end as too much.
    if (type.kind == Kind::pair && words.size() > next && (words[next] == "8" || words[next] == "12"))
        type.length = std::atoi(words[next++].c_str());
    if (type.kind == Kind::code || type.kind == Kind::list) {
        if (words.size() <= next || words[next].size() != 4)
            at.refuse(type.kind == Kind::code ? "say where the code is looked up: 'code 4 TBRG'"
                                              : "say which list: 'list lses'");
        (type.kind == Kind::code ? type.archive : type.list) = to_code(words[next++]);
    }
    if (type.kind == Kind::yes_no)
        type.list = id("lsno");
    // With the archive above, a code can name four places in all; a fifth stays unread and is
    // refused below.
    constexpr std::size_t most_others = 3;
    while (type.kind == Kind::code && words.size() > next && type.others.size() < most_others)
        type.others.push_back(to_code(words[next++]));
    if (words.size() > next)
        at.refuse("'" + words[next] + "' is too much here");
    return type;
}

bool is_id(std::string_view name)
{
    // The first character decides: TBRG is an id, tbrg a word. The cast is needed because islower
    // is undefined for a negative char.
    return name.size() == 4 && !std::islower(static_cast<unsigned char>(name[0]));
}

bool is_identifier(std::string_view name)
{
    // Such a name has to work in C++ code, so its reserved words are barred; id is barred with
    // them though C++ doesn't reserve it.
    static const std::set<std::string_view> reserved
        = {"and", "auto", "break", "case", "class", "default", "delete", "double", "export", "float", "id",
            "long", "new", "not", "operator", "or", "private", "public", "register", "return", "short",
            "signed", "static", "switch", "template", "this", "union", "void"};
    return !name.empty() && !std::isdigit(static_cast<unsigned char>(name[0])) && !reserved.contains(name)
        && std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
}

// Four printable characters. Users' columns and rights keep it: it must stay the same from build to build.
static Code id_of_word(const Node& at, const std::string& word)
{
    // FNV-1a, 32 bits, over 'stem:word'. The same word in two files gets different input and so
    // normally another id; renaming the file or the word changes the id that users' settings hold.
    std::uint32_t hash = 2166136261u;
    for (const unsigned char c : at.file_stem() + ':' + word)
        hash = (hash ^ c) * 16777619u;
    // Four digits to the base 94, the lowest first, so that one ends in the highest byte.
    // Remainder 0 gives '!' and 93 gives '~', which keeps blanks and control characters out.
    Code code = 0;
    for (int i = 0; i < 4; ++i, hash /= 94)
        code = code << 8 | ('!' + hash % 94);
    return code;
}

// An id is packed as it stands, a word is hashed. A longer name with a capital in front is neither
// and is refused.
void name_field(Field& field, const Node& at, const std::string& name)
{
    if (!is_id(name) && !(is_identifier(name) && std::islower(static_cast<unsigned char>(name[0]))))
        at.refuse(
            "the field '" + name + "' needs an id of exactly four characters, or a word in small letters");
    field.at = at;
    field.name = name;
    field.id = is_id(name) ? to_code(name) : id_of_word(at, name);
}

void name_field(Field& field, const Node& at)
{
    name_field(field, at, at.text());
}

const Field* find_field(std::span<const Field> fields, std::string_view name)
{
    const auto found = std::ranges::find_if(
        fields, [&](const Field& field) { return field.name == name || field.second_name == name; });
    // Without the test for an empty name, the first field that has no second_name would match it.
    // The pointer leads into the caller's own fields and lasts only as long as they stay where
    // they are.
    return name.empty() || found == fields.end() ? nullptr : &*found;
}

std::pair<int, std::string> read_named_number(const Node& at)
{
    const auto words = at.words();
    // One word, or more than two, goes to number() as a whole; '15 not_in_table' gives 15 and the
    // name.
    if (words.size() != 2)
        return {at.number(), {}};
    if (!is_identifier(words[1]))
        at.refuse("'" + words[1] + "' can't be a name in the code; take another word");
    return {std::atoi(words[0].c_str()), words[1]};
}

// {confirmed: 0x02, printed: 4}
static std::vector<std::pair<std::string, std::int64_t>> read_constants(const Node& at)
{
    std::vector<std::pair<std::string, std::int64_t>> constants;
    for (const auto& [name, value] : at.pairs()) {
        const std::string text = value.text();
        char* end = nullptr;
        // The base is chosen by hand because strtoll's own choice would read '010' as octal 8;
        // here it is 10. The check on end below then refuses anything left over, as in '12x'.
        constants.emplace_back(
            name.text(), std::strtoll(text.c_str(), &end, text.starts_with("0x") ? 16 : 10));
        if (text.empty() || *end)
            value.refuse("'" + text + "' is no number");
    }
    return constants;
}

static void read_bits(const Node& at, Field& field)
{
    field.bits = read_constants(at);
    // The shift drops the bits that fit: in 2 bytes 0x0400 >> 16 is 0 and passes, while 0x10000 >>
    // 16 is 1 and is refused. A field whose type isn't read yet has length 0, so every mask would
    // fail.
    for (const auto& [name, mask] : field.bits)
        if (field.type.length > 4 || mask <= 0 || mask >> 8 * field.type.length)
            at.refuse("the mask of " + name + " doesn't lie in the field; write it as in 0x0400");
}

// Shared by the option 'check: account' and by check_of, which gives it to codes of one archive
// unasked.
static constexpr std::uint16_t account_check = 0x2010;

static std::uint16_t read_check(const Node& at)
{
    static const std::map<std::string, std::uint16_t> checks = {{"piva", 0x1000}, {"codfisc", 0x1100},
        {"any_piva", 0x1200}, {"document", 0x1300}, {"open_item", 0x1400}, {"account", account_check},
        {"unsigned", 0x0202}, {"positive", 0x0404}, {"best_before", 0x1502}, {"month", 0x1602}};
    const auto found = checks.find(at.text());
    if (found == checks.end())
        at.refuse("there is no check '" + at.text()
            + "'; known are piva, any_piva, codfisc, document, open_item, account, unsigned, positive, "
              "best_before, month");
    return found->second;
}

void read_option(const Node& name, const Node& value, Field& field)
{
    // The yes-or-no options, each tied to its member, so a new one needs a line here and its name
    // in the refusal below.
    static const std::map<std::string, bool Field::*> marks
        = {{"ro", &Field::read_only}, {"up", &Field::capitals}, {"key", &Field::key},
            {"required", &Field::required}, {"hidden", &Field::hidden}, {"keep", &Field::keep},
            {"masked", &Field::masked}, {"pass", &Field::passed}, {"always", &Field::always},
            {"zero", &Field::shows_zero}, {"local", &Field::local}, {"right", &Field::right}};
    const std::string option = name.text();
    if (const auto mark = marks.find(option); mark != marks.end())
        field.*mark->second = value.yes();
    else if (option == "show")
        field.show = value.number();
    else if (option == "check")
        field.check = read_check(value);
    else if (option == "title")
        field.title = value.text();
    else if (option == "which")
        field.which = value.text();
    else if (option == "help")
        field.help = value.text();
    else if (option == "name")
        field.second_name = value.text();
    else if (option == "bits")
        read_bits(value, field);
    else if (option == "values")
        field.values = read_constants(value);
    else
        name.refuse("'" + option
            + "' is no option of a field; known are ro, up, key, required, hidden, keep, masked, show, "
              "pass, always, zero, local, right, title, check, help, name, bits, values");
}

void read_options(const Node& options, Field& field)
{
    for (const auto& [name, value] : options.pairs())
        read_option(name, value, field);
}

bool has_two_currencies(const FieldType& type)
{
    return type.kind == Kind::pair || type.kind == Kind::price;
}

std::uint16_t item_type_of(const FieldType& type)
{
    return rule_of(type.kind).item;
}

int edit_length(const Field& field)
{
    // The sign counts: -32768 takes 6 characters and -2147483648 takes 11.
    if (field.type.kind == Kind::integer)
        return field.type.length == 1 ? 3 : field.type.length == 2 ? 6 : 11;
    const int characters = rule_of(field.type.kind).characters;
    return characters ? characters : field.type.length;
}

int visible_width(const Field& field)
{
    // A width asked for by 'show' wins over everything, even the usual width of a list, but never
    // falls below 1.
    if (field.show)
        return std::max(1, field.show);
    static constexpr int usual_list = 20;
    if (field.type.kind == Kind::list)
        return usual_list;
    // So 'text 27' is 27 wide, while 'text 28' and 'text 40' both get 31.
    static constexpr int nearly_full = 28;  // such a field ends where the wider ones do
    const int letters = edit_length(field);
    return letters >= nearly_full ? widest_in_card : std::max(1, letters);
}

int column_width(const Field& field)
{
    // A list whose entry_length is still 0 falls back on list_entry_room, the full 40.
    return std::clamp(field.entry_length ? field.entry_length : edit_length(field), 1, 40);
}

std::uint16_t check_of(const Field& field)
{
    // 0 means that none was named, so an option can replace the type's check but not switch it
    // off.
    if (field.check)
        return field.check;
    return field.type.archive == id("DBSK") ? account_check : rule_of(field.type.kind).check;
}

Kt2DisplayItem display_of(const Field& field)
{
    // Capped at 255 to stay within eight bits, since the flags and shifted values are joined to it
    // by or.
    const auto width = static_cast<Kt2DisplayItem>(std::min(edit_length(field), 255));
    const auto decimals = [](int n) { return static_cast<Kt2DisplayItem>(n) << display::decimals_shift; };
    switch (field.type.kind) {
    case Kind::integer:
    case Kind::bits:
        return width | display::right;
    case Kind::date:
    case Kind::time:
        return width | display::separators | (field.type.kind == Kind::date ? display::long_form : 0);
    case Kind::money:
        return width | display::right | display::separators | display::fit_decimals | display::round
            | decimals(2);
    case Kind::quantity:
        return width | display::right | display::separators | display::no_last_zeros | decimals(4)
            | (field.shows_zero ? display::show_zero : 0);
    case Kind::decimal:
        return width | display::right | display::separators | display::fit_decimals | display::round
            | decimals(field.type.decimals);
    case Kind::percent:
        return width | display::right | display::fit_decimals | display::round | decimals(2);
    default:
        break;
    }
    // Kinds without a case of their own come here, and only here does {right: yes} count: figures
    // stand right anyway, and a date or time ignores it.
    const auto conversion = static_cast<Kt2DisplayItem>(conversion_of(field.type))
        << display::conversion_shift;
    return width | conversion | (has_two_currencies(field.type) ? display::right | display::separators : 0)
        | (field.right ? display::right : 0);
}

}
