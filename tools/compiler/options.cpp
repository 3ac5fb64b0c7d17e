/*
 * Reads the options of a panel into groups of typed fields and writes a C++ header with one struct
 * for them. Each option passes through read_one, where its type sets shape and field, its marks
 * change them, and make_fields then copies the field as often as the shape needs. The header
 * functions work only from that result: type_of and start_of choose the type and first value of a
 * member, enum_of the names of its items. OptionIds is shared by the reading functions and counts
 * on, so one object must serve all panels whose ids have to differ.
 */
#include "tools/compiler/options.h"

#include <algorithm>
#include <cctype>
#include <set>
#include <sstream>

namespace compiler {

using Shape = Option::Shape;

// Fills the prefix up to four characters with the count in base 62, lowest digit first: fields run
// '@000', '@100', and the 63rd is '@010'. Higher digits that find no room are dropped, so ids are
// distinct for the first 238328 fields and 3844 lists.
Code OptionIds::next(std::string prefix, int& count)
{
    static constexpr std::string_view digits
        = "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
    for (auto rest = static_cast<std::size_t>(count++); prefix.size() < 4; rest /= digits.size())
        prefix += digits[rest % digits.size()];
    return to_code(prefix);
}

// Copies the fields of all groups; a range gives two in a row and checks give one for each item.
std::vector<Field> PanelOptions::fields() const
{
    std::vector<Field> all;
    for (const OptionGroup& group : groups)
        for (const Option& option : group.options)
            all.insert(all.end(), option.fields.begin(), option.fields.end());
    return all;
}

// ---- Reading

static std::string word_of(const Node& name)
{
    const std::string word = name.text();
    const auto fits = [](unsigned char c) { return std::islower(c) || std::isdigit(c) || c == '_'; };
    if (word.empty() || !std::islower(static_cast<unsigned char>(word[0]))
        || !std::ranges::all_of(word, fits))
        name.refuse("'" + word + "' is no name for code; write it as in last_year");
    return word;
}

static void read_marks(const Node& marks, Option& option, Field& field)
{
    for (const auto& [name, value] : marks.pairs()) {
        const std::string mark = name.text();
        if (mark == "start")
            option.start = value;
        else if (mark == "items")
            option.items = value.pairs();
        else if (mark == "range")
            option.shape = value.yes() ? Shape::range : option.shape;
        else if (mark == "beside")
            option.beside = value.yes();
        else if (mark == "instead")
            option.instead = value.yes();
        else if (mark == "of" && field.type.kind == Kind::integer)
            field.type.archive = value.code();
        else
            read_option(name, value, field);
    }
}

// The field comes as a copy and serves as a pattern: each call of add gives it a new id and title
// and stores it. All marks must be read before, or the stored fields would lack them.
static void make_fields(Option& option, Field field, OptionIds& ids)
{
    const auto add = [&](const std::string& title) {
        field.id = ids.field();
        field.title = title;
        option.fields.push_back(field);
    };
    if (option.shape == Shape::range) {
        // A date range titled 'Periodo' asks 'Periodo dal' and 'al'; other ranges use 'da' and
        // 'a'.
        const bool days = field.type.kind == Kind::date;
        add(option.title + (days ? " dal" : " da"));
        add(days ? "al" : "a");
    } else if (option.shape == Shape::checks) {
        for (const auto& [name, words] : option.items)
            add(words.text());
    } else {
        add(option.title);
    }
}

// name: [type, title, {marks}]
static Option read_one(const Node& name, const Node& line, OptionIds& ids)
{
    const auto parts = line.list();
    if (parts.size() < 2 || parts.size() > 3)
        line.refuse("an option needs [type, title] and may have {marks}");
    Option option {.at = name, .name = word_of(name), .title = parts[1].text()};
    Field field;
    field.at = name;
    field.name = option.name;
    const std::string type = parts[0].text();
    // These three words are shapes rather than types of a field, so they are caught before
    // read_type() sees them.
    if (type == "choice") {
        option.shape = Shape::choice;
        field.type = {.kind = Kind::list, .length = 2, .list = ids.list()};
    } else if (type == "check" || type == "checks") {
        option.shape = type == "check" ? Shape::check : Shape::checks;
        field.type = {.kind = Kind::text, .length = 1};
    } else {
        field.type = read_type(parts[0]);
        field.capitals = field.type.kind == Kind::code;
    }
    if (parts.size() == 3)
        read_marks(parts[2], option, field);
    // Checks can't do without items, since each item makes a field and the header functions read
    // fields[0]. A choice may lack them and is then a plain number in the header. Other shapes
    // refuse them.
    if (option.shape == Shape::checks ? option.items.empty()
                                      : !option.items.empty() && option.shape != Shape::choice)
        line.refuse("'items:' belong to a choice or to checks, as in {items: {all: Tutti, open: Aperti}}");
    make_fields(option, field, ids);
    return option;
}

// Among the options 'Title: {options}' begins a group.
static void read_group(const Node& source, OptionGroup group, PanelOptions& panel, OptionIds& ids)
{
    panel.groups.push_back(std::move(group));
    // The size just after this group was added. Once it has grown, back() is an inner group, and a
    // further option of this one would land there; hence the refusal.
    const std::size_t own = panel.groups.size();
    for (const auto& [name, line] : source.pairs()) {
        if (line.is_map())
            read_group(line, {.title = name.text()}, panel, ids);
        else if (panel.groups.size() > own)
            name.refuse("options stand before the groups; move this one up, or into a group");
        else
            panel.groups.back().options.push_back(read_one(name, line, ids));
    }
}

bool has_options(const Node& panel_source)
{
    return panel_source.find("verb").exists();
}

PanelOptions read_panel_options(const Node& source, OptionIds& ids)
{
    source.allow({"panel", "name", "menu", "help", "text", "verb", "typed", "writes", "conditions", "options",
        "tabs"});
    PanelOptions panel {.at = source, .code = source["panel"].code(), .name = source["name"].text()};
    // The options before the tabs come first and form a group without a title, even when they hold
    // nothing but groups.
    if (const Node options = source.find("options"))
        read_group(options, {}, panel, ids);
    if (const Node tabs = source.find("tabs"))
        for (const auto& [title, options] : tabs.pairs())
            read_group(options, {.title = title.text(), .tab = true}, panel, ids);
    if (const Node conditions = source.find("conditions"))
        for (const Node& archive : conditions.list())
            panel.conditions.push_back(archive.code());
    if (const Node writes = source.find("writes"))
        for (const auto& [archive, changes] : writes.pairs()) {
            panel.writes.push_back({archive, archive.code(), changes.words()});
            for (const std::string& change : panel.writes.back().changes)
                if (change != "adds" && change != "rewrites" && change != "removes")
                    changes.refuse(
                        "'" + change + "' is no change of an archive; known are adds, rewrites, removes");
        }
    // All options become members of one struct, whatever their group, so names must differ across
    // the panel. The three put in at the start are members that the header itself writes.
    std::set<std::string> names {"code", "conditions", "each"};
    for (const OptionGroup& group : panel.groups)
        for (const Option& option : group.options)
            if (!names.insert(option.name).second)
                option.at.refuse("the name '" + option.name + "' is taken; give this option another");
    return panel;
}

// ---- The header

static std::string enum_name(const Option& option)
{
    std::string name;
    for (std::size_t i = 0; i < option.name.size(); ++i)
        if (const char c = option.name[i]; c != '_')
            name += i == 0 || option.name[i - 1] == '_' ? static_cast<char>(std::toupper(c)) : c;
    return name;
}

static std::string value_type(const Field& field)
{
    switch (field.type.kind) {
    case Kind::text:
    case Kind::code:
        return "std::string";
    case Kind::date:
        return "DayNumber";
    case Kind::integer:
    case Kind::list:
    case Kind::time:
        return "std::int32_t";
    case Kind::pair:
    case Kind::price:
        return "rules::LireEuro";
    case Kind::yes_no:
    case Kind::raw:
    case Kind::bits:
        field.at.refuse("a panel can't ask for this type; yes or no is a 'check'");
    // Every kind not named above is held as a decimal.
    default:
        return "rules::Dec";
    }
}

static std::string type_of(const Option& option)
{
    switch (option.shape) {
    case Shape::range:
        return "norvo::Range<" + value_type(option.fields[0]) + ">";
    case Shape::check:
        return "bool";
    case Shape::checks:
        return "norvo::Checks<" + enum_name(option) + ", " + std::to_string(option.items.size()) + ">";
    // Plain values and choices meet here; only a choice can have items, and then its enum is the
    // type.
    default:
        return option.items.empty() ? value_type(option.fields[0]) : enum_name(option);
    }
}

static void check_item(const Option& option, const Node& name)
{
    if (std::ranges::none_of(
            option.items, [&](const auto& item) { return item.first.text() == name.text(); }))
        name.refuse("'" + name.text() + "' is none of the items of " + option.name);
}

// Writes the start value as C++ source that fits value_type(). Numbers are read and written anew,
// while decimals stay as typed for Dec::typed() to read when the panel's code runs.
static std::string value_literal(const Field& field, const Node& start)
{
    const std::string type = value_type(field);
    const std::string text = start.text();
    if (type == "std::string")
        return "R\"(" + text + ")\"";
    if (type == "rules::Dec")
        return "rules::Dec::typed(\"" + text + "\")";
    if (type == "std::int32_t")
        return std::to_string(start.number());
    // What gets this far is a date or a pair of lire and euro; only the date 'today' passes, and
    // it becomes a call, so the day is found at run time.
    if (type != "DayNumber" || text != "today")
        start.refuse("a date can start as 'today'; other values are set in the panel's start()");
    return "rules::proposed_day()";
}

// 'all', or a list of names
static std::string checks_literal(const Option& option)
{
    const bool all = option.start.is_text() && option.start.text() == "all";
    std::set<std::string> chosen;
    for (const Node& name : all ? std::vector<Node>() : option.start.list()) {
        check_item(option, name);
        chosen.insert(name.text());
    }
    // One value for each item, in the order of the enum. With the items all, open, closed and a
    // start of [open] this gives '{false, true, false, }'; C++ accepts the last comma.
    std::string literal;
    for (const auto& [name, words] : option.items)
        literal += all || chosen.contains(name.text()) ? "true, " : "false, ";
    return "{" + literal + "}";
}

// Answers what goes between the braces of the member. An empty answer leaves '{}', which gives the
// type's zero or empty value.
static std::string start_of(const Option& option)
{
    const Field& field = option.fields[0];
    if (option.shape == Shape::choice && !option.items.empty()) {
        // Without a start, a choice begins with its first item.
        const Node first = option.start ? option.start : option.items[0].first;
        check_item(option, first);
        return enum_name(option) + "::" + first.text();
    }
    // A choice without items starts at 1, the number that enums also give to their first item.
    if (!option.start)
        return field.type.kind == Kind::list ? "1" : "";
    if (option.shape == Shape::check)
        return option.start.yes() ? "true" : "false";
    if (option.shape == Shape::checks)
        return checks_literal(option);
    if (option.shape != Shape::range)
        return value_literal(field, option.start);
    option.start.allow({"from", "to"});
    // An end that is not given becomes '{}'. So {from: today} writes 'rules::proposed_day(), {}'.
    const auto end = [&](const Node& value) { return value ? value_literal(field, value) : "{}"; };
    return end(option.start.find("from")) + ", " + end(option.start.find("to"));
}

// Only the first name gets a number, 1, and the compiler counts on from there. Item names are
// tested by word_of() here, so a bad one is refused when the header is made, not when the panel is
// read.
static std::string enum_of(const Option& option)
{
    if (option.items.empty())
        return {};
    std::string names;
    for (const auto& [name, words] : option.items)
        names += names.empty() ? word_of(name) + " = 1" : ", " + word_of(name);
    return "enum class " + enum_name(option) + " : std::int32_t { " + names + " };\n";
}

std::string options_header(const PanelOptions& panel)
{
    std::string enums;
    std::string members;
    std::string visits;
    for (const OptionGroup& group : panel.groups)
        for (const Option& option : group.options) {
            // The three texts grow together, so each() visits the members in the order in which
            // they are declared. The enums are kept apart because they must stand before the
            // struct that uses them.
            enums += enum_of(option);
            members += "    " + type_of(option) + ' ' + option.name + " {" + start_of(option) + "};  // "
                + option.title + '\n';
            visits += "        visit(" + option.name + ");\n";
        }
    // Conditions follow all options, both as a member and in the visit.
    if (!panel.conditions.empty()) {
        std::string archives;
        for (const Code archive : panel.conditions)
            archives += "id(\"" + code_text(archive) + "\"), ";
        members += "    norvo::Conditions conditions {std::vector<Code> {" + archives + "}};\n";
        visits += "        visit(conditions);\n";
    }
    const std::string name = code_text(panel.code);
    // The include is needed only where some date starts as today, which shows in the text of the
    // members.
    const bool proposes_day = members.find("proposed_day") != std::string::npos;
    std::ostringstream out;
    out << "// " << panel.name << ": what its panel asks. Made from data/panels/" << name << ".yaml.\n"
        << "#pragma once\n\n#include \"norvo/prints/options.h\"\n"
        << (proposes_day ? "#include \"rules/due_dates.h\"\n" : "") << "\nnamespace " << name << " {\n\n"
        << enums << "\nstruct Options {\n    static constexpr Code code = id(\"" << name << "\");\n\n"
        << members
        << "\n    bool operator==(const Options&) const = default;\n    template <class Visit> void "
           "each([[maybe_unused]] Visit visit)\n    {\n"
        << visits << "    }\n};\n\n}\n";
    return out.str();
}

}
