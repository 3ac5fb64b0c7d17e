/*
 * Puts one line of the journal into a sentence. text_of tries the kinds in turn: writes to a
 * record, workstations, imports and numbering; action_text then takes transfers and whatever is
 * left. A helper that doesn't know the action returns an empty text, and the next one is asked.
 * The parameters of a line mean something different for each kind, so they may be read only once
 * the action is known. Within the file text is in the program's characters, and
 * convert_logdata_tostring turns the finished sentence into UTF-8.
 */
#include "norvo/upkeep/journal_text.h"

#include "kt4/base/date.h"
#include "kt4/base/fixed.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/exchange/schedule.h"

#include <sstream>

namespace norvo {

using Line = RecordView<LGLG::Stored>;

namespace {

namespace mark {
// Single bits that can stand together. action_text looks for them in the first parameter,
// write_word for start and end in the third.
constexpr std::int32_t start = 0x10000000;
constexpr std::int32_t end = 0x20000000;
constexpr std::int32_t definitive = 0x08000000;
constexpr std::int32_t generating = 0x04000000;
}

using Words = std::pair<Code, std::string_view>;

std::string_view words_for(Code code, std::span<const Words> table, std::string_view otherwise = {})
{
    // An entry with empty words counts as known: TBXF gets an empty form, not the one in
    // `otherwise`.
    const auto known = std::ranges::find(table, code, &Words::first);
    return known == table.end() ? otherwise : known->second;
}

// What names a record of each archive: N and n numbers of 4 and 2 bytes, S characters (s: joined to what
// stands before), D a date, T a time, F a figure; then its place in the line, and its length.
constexpr Words key_forms[] = {
    {id("DBOR"), "N34 S62:2 N64 S68:2 D70 S72:6"},
    {id("DBDF"), "N34 S60:2 N64 S68:2 D70"},
    {id("DBCE"), "N34 S60:16"},
    {id("DBCS"), "N34 S60:6 S66:6 n70"},
    {id("DBAQ"), "N34 S60:2 N62 S66:2 D68 S70:6"},
    {id("DBFD"), "N34 S60:6 S66:2 S68:10 D78"},
    {id("DBLI"), "n60 S62:10 S72:8"},
    {id("DBMV"), "N34 D60 S62:4 S66:10 D76"},
    {id("DBEF"), "N34 D60"},
    {id("DBSN"), "N34 n60 n62 n64 D66 T68"},
    {id("DBPM"), "N34 n60 N62"},
    {id("DBPN"), "N34 D62 S68:10"},
    {id("DBPR"), "N34 S60:4 n64 S66:4 D76"},
    {id("DBPA"), "N34 S60:6 S66:2 S68:10"},
    {id("DBOF"), "N34 S60:2 N62 S66:2 D68"},
    {id("DBML"), "N34 D62 S64:10"},
    {id("DBMC"), "N34 D60 S72:10"},
    {id("DBDI"), "N34 D64"},
    {id("DBIL"), "N34 n60 S64:16"},
    {id("TBNO"), "N34 n60 N62 N66 n70 s72:8"},
    {id("TBIC"), "S60:4 F64:8"},
    {id("TBPI"), "S60:2 S62:4"},
    {id("TBXF"), ""},
};

std::string readable(std::string_view characters)
{
    std::string text(characters);
    // The characters must be unsigned here: as negative numbers, accented letters would be smaller
    // than a blank and be lost.
    std::ranges::replace_if(
        text, [](unsigned char c) { return c < ' '; }, ' ');
    return text;
}

std::string readable(std::int32_t code)
{
    return readable(code_text(static_cast<Code>(code)));
}

std::string day_text(std::uint32_t day)
{
    return date_text(static_cast<DayNumber>(day), 0);
}

std::string key_piece(char kind, std::span<const std::byte> from, std::size_t length)
{
    // The length matters only to F and to characters; numbers, dates and times have their fixed
    // sizes. `from` begins at the piece and must reach to its end.
    switch (kind) {
    case 'N':
    case 'n':
        return std::to_string(stored::number(from.first(kind == 'N' ? 4 : 2)));
    case 'D':
        return day_text(stored::word(from.first(2)));
    case 'T':
        return time_text(stored::word(from.first(4)), date_form::separators);
    case 'F':
        return fixed_text(static_cast<int>(length), from.data());
    default:
        return readable({reinterpret_cast<const char*>(from.data()), length});
    }
}

std::string key_text(Line line, Code archive)
{
    // An archive without a form shows 22 characters from place 60.
    std::istringstream form(std::string(words_for(archive, key_forms, "S60:22")));
    std::string text;
    char kind = 0;
    // "S62:2" gives the kind S, the place 62 and the length 2. A piece without a colon keeps the
    // length of the one before, which does no harm as long as S, s and F are written with theirs.
    // An empty form ends the loop at once, and the key stays empty.
    for (std::size_t place = 0, length = 0; form >> kind >> place;) {
        if (form.peek() == ':')
            form.ignore() >> length;
        // Pieces are parted by " - ", but s follows directly, as the last one of TBNO does.
        text += (text.empty() || kind == 's' ? "" : " - ")
            + key_piece(kind, line.bytes().subspan(place), length);
    }
    return text;
}

// Empty for what is no write.
std::string write_word(std::int32_t action, std::int32_t marks)
{
    // The words are filled up to nine characters, so that the archives stand below each other in a
    // list.
    switch (action) {
    case 2:
    case 8:
        return "Aggiungi ";
    case 4:
    case 10:
        return "Modifica ";
    case 42:
    case 43:
        return "Elimina  ";
    case 5:
    case 11:
        // A batch is marked by bits of the third parameter, and its breaking off by the sign,
        // which is why that is tested with < 0.
        return std::string("Cancella ") + (marks & mark::start ? "Batch Partenza " : "")
            + (marks & mark::end ? "Batch Terminata a Buon Fine " : "")
            + (marks < 0 ? "Batch Interrotta " : "");
    default:
        return {};
    }
}

// Files that travelled: the action and its step, and what each did.
struct Transferred {
    // Compared with the action of the line.
    Code action;
    // Compared with the first parameter. GLIM has four steps with words of their own, so the
    // action alone doesn't decide.
    Code step;
    std::string_view words;
};
constexpr Transferred transferred[] = {
    {id("UPLD"), id("UPLD"), "Invio di file"},
    {id("DWNL"), id("DWNL"), "Ricezione di file"},
    {id("FGTI"), id("FGTI"), "File illeggibile"},
    {id("FTPS"), id("TART"), "Collegamento al server"},
    {id("UPZQ"), id("UPZQ"), "Invio del catalogo"},
    {id("GLIM"), id("EXPO"), "Giacenze per il partner"},
    {id("GLIM"), id("UPLD"), "Invio delle giacenze al partner"},
    {id("GLIM"), id("IMPO"), "Giacenze del partner"},
    {id("GLIM"), id("DWNL"), "Ricezione delle giacenze del partner"},
    {id("ESEX"), id("ESEX"), "Rapporti per il distributore"},
    {id("ESGI"), id("ESGI"), "Giacenze per il distributore"},
};

// What has neither a right of its own nor a line in the menus.
constexpr Words without_name[] = {
    {id("CHPR"), "Chiusura dell'esercizio precedente"},
    {id("CLAN"), "Chiusura dell'anno IVA"},
    {id("SYCH"), "Stato degli archivi corretto"},
    {id("FRBO"), "Stampa definitiva senza carta"},
    {id("AECF"), "Importi degli elenchi IVA"},
};

// Empty for what has no document's number.
std::string numbering_text(Line line)
{
    constexpr Words steps[] = {
        {id("CODF"), "Conferma di un documento"},
        {id("LOCK"), "Numerazione presa"},
        {id("UNLK"), "Numerazione lasciata"},
        {id("ULK1"), "Numerazione lasciata senza un numero nuovo"},
        {id("LCK1"), "Numerazione occupata"},
        {id("LCK2"), "Numerazione presa dopo un'attesa"},
        {id("LCK3"), "Numerazione ancora occupata"},
    };
    const std::string_view step = words_for(static_cast<Code>(line[LGLG::action]), steps);
    if (step.empty())
        return {};
    // For numbering, the third parameter is the type as a code, the second the number. The first
    // is negative when it failed, and the fourth then holds the error: "Numerazione presa, tipo X,
    // numero 15".
    const std::string type = readable(line[LGLG::parameters[2]]);
    const std::int32_t number = line[LGLG::parameters[1]];
    return std::string(step) + ", tipo " + std::string(trim(type))
        + (number > 0 ? ", numero " + std::to_string(number) : "")
        + (line[LGLG::parameters[0]] < 0 ? formatted(" - non riuscita (%ld)", line[LGLG::parameters[3]])
                                         : "");
}

// What is wrong, and not what to do about it: the line has room for one sentence.
std::string failure_text(Line line)
{
    const Result result = line[LGLG::parameters[2]];
    if (result.ok())
        return {};
    const std::string why = transfer_failure_in_words(result.code);
    // Cuts behind the first full stop that a blank follows: "A. B." becomes "A.". Without one the
    // whole text stays. The cut is made before the conversion, while place and text still belong
    // together.
    const std::size_t stop = std::min(why.find(". "), why.size() - 1);
    return formatted(" - non riuscito (%ld). ", result.code) + from_utf8(why.substr(0, stop + 1));
}

// Of files that have arrived: when one is read, and what came of its cards. Empty for any other action.
std::string import_text(Line line, const NameOf& archive_name)
{
    const auto action = static_cast<Code>(line[LGLG::action]);
    if (action != id("XXIM") && action != id("IMFF") && action != id("IMAU"))
        return {};
    const std::string name = from_utf8(archive_name(static_cast<Code>(line[LGLG::parameters[0]])));
    const std::string of_archive = name.empty() ? "" : " (" + name + ")";
    const std::string_view about = trim(stored::characters(line[LGLG::details]));
    // Only here is the third parameter a result, which failure_text can read. For the other two
    // actions it is the number of errors, and would be taken for a failure.
    if (action == id("XXIM"))
        return "Importazione di file" + of_archive + (about == "start" ? ": partenza" : ": fine")
            + failure_text(line);
    return "Schede importate" + of_archive
        + formatted(": %ld, Errori: %ld, Warning: %ld", line[LGLG::parameters[1]], line[LGLG::parameters[2]],
            line[LGLG::parameters[3]]);
}

// Empty for any other action.
std::string transfer_text(Line line)
{
    // Action and step must both fit. A known action with another step falls through to the general
    // words in action_text.
    const auto* known = std::ranges::find_if(transferred, [&](const Transferred& one) {
        return static_cast<std::int32_t>(one.action) == line[LGLG::action]
            && static_cast<std::int32_t>(one.step) == line[LGLG::parameters[0]];
    });
    if (known == std::end(transferred))
        return {};
    std::string text(known->words);
    const std::string about(trim(readable(stored::characters(line[LGLG::details]))));
    // These details would repeat what the words of the table already say.
    const bool says_it_again = about == "import" || about == "export";
    // Other details, such as a name, are added as they stand.
    if (!about.empty() && !says_it_again)
        text += about == "start" ? ": partenza" : about == "end" ? ": fine" : ' ' + about;
    return text + failure_text(line);
}

std::string action_text(Line line, const std::string& name)
{
    // Transfers come first, so their words win over a name that the caller has for the same
    // action.
    if (std::string text = transfer_text(line); !text.empty())
        return text;
    const std::int32_t action = line[LGLG::action];
    const auto parameter = [&](std::size_t number) { return line[LGLG::parameters[number]]; };
    const auto day
        = [&](std::size_t number) { return day_text(static_cast<std::uint32_t>(parameter(number))); };
    // The first parameter is shown as hexadecimal and as a code, the others as hexadecimal and
    // decimal, so that even an unknown action can be looked into.
    std::string all = formatted("Param: %8.8lx [%s]", parameter(0), readable(parameter(0)).c_str());
    for (std::size_t i = 1; i < LGLG::parameters.size(); ++i)
        all += formatted(" - %8.8lx [%ld]", parameter(i), parameter(i));
    // Without a name the raw values are the whole answer, and the marks below aren't put into
    // words.
    if (name.empty())
        return formatted("Azione %5.5ld [%s] ", action, readable(action).c_str()) + all;
    const auto code = static_cast<Code>(action);
    // For these three actions the parameters from the second on are days, and are shown as dates:
    // GEPN has two, RIPS and BILC one. Others show their raw parameters behind the name.
    std::string text = code == id("GEPN") ? name + "  chiusura " + day(1) + "  apertura " + day(2) + " - "
        : code == id("RIPS") || code == id("BILC") ? name + "  sino alla data " + day(1) + " - "
                                                   : name + " " + all;
    // Several marks may be set at once, and their words follow each other in this order.
    for (const auto& [bit, word] : {std::pair {mark::start, "Partenza"}, {mark::end, "Fine"},
             {mark::definitive, " DEFINITIVA"}, {mark::generating, " + GENERAZ."}})
        text += parameter(0) & bit ? word : "";
    return text;
}

// In the program's characters.
std::string text_of(Line line, const NameOf& archive_name, const NameOf& action_name)
{
    constexpr std::int32_t workstation_start = 38;
    constexpr std::int32_t workstation_close = 39;
    const std::int32_t action = line[LGLG::action];
    // In a write, the first parameter is the archive, the second the number of the record, and the
    // third the marks of a batch.
    if (const std::string word = write_word(action, line[LGLG::parameters[2]]); !word.empty()) {
        const std::int32_t archive = line[LGLG::parameters[0]];
        const std::string name = from_utf8(archive_name(static_cast<Code>(archive)));
        // Gives "*DBOR* rec#00000015", the archive's name and the key in brackets. 32 question
        // marks stand for an archive that `archive_name` doesn't know.
        return word
            + formatted("*%s* rec#%8.8ld %s [%s", readable(archive).c_str(), line[LGLG::parameters[1]],
                (name.empty() ? std::string(32, '?') : name).c_str(),
                key_text(line, static_cast<Code>(archive)).c_str())
            + from_utf8("…]");
    }
    if (action == workstation_start)
        return formatted("Partenza della Postazione %s  [%8.8lx]",
            std::string(trim(readable(stored::characters(line[LGLG::details])))).c_str(),
            line[LGLG::parameters[1]]);
    if (action == workstation_close)
        return "Chiusura della Postazione";
    if (const std::string text = import_text(line, archive_name); !text.empty())
        return text;
    if (const std::string text = numbering_text(line); !text.empty())
        return text;
    const std::string name = action_name(static_cast<Code>(action));
    // The caller's name goes first, then the table without_name. If both are silent, action_text
    // gets an empty name and prints the raw values.
    return action_text(line,
        name.empty() ? std::string(words_for(static_cast<Code>(action), without_name)) : from_utf8(name));
}

}

std::string convert_logdata_tostring(
    Line line, const NameOf& archive_name, const NameOf& action_name, JournalHeader header)
{
    const std::string before = header == JournalHeader::without
        ? ""
        : formatted("%10.10d %#D %#+T %5.5d %5.5d ", line[LGLG::sequence], line[LGLG::day],
            line[LGLG::moment], line[LGLG::user], line[LGLG::workstation]);
    // The conversion covers the whole sentence at once. Whatever comes in as UTF-8, such as the
    // names of archives and actions, must therefore have gone through from_utf8 before, or it
    // would be converted twice.
    return to_utf8(before + text_of(line, archive_name, action_name));
}

}
