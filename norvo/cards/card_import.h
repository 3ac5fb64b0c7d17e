// Cards that come from outside, whatever brings them: typed into their form by its rules, or stored as they
// came; some at a time, so that others can write between them. What couldn't be taken stands in a file beside
// the one that it came from, which is imported like any other once it is corrected.
//
//     CardImport articles(*getnamedarchinfo(DBMG::code), file);
//     TextLines lines(file);
//     while (const std::string* line = lines.next()) {
//         std::string_view rest = *line;
//         const std::string code = next_field(rest), name = next_field(rest);
//         articles.take(DBMG::by_code(code), *line, [&](OpenCard& card) {
//             return articles.type(card, {value_of(DBMG::MGCD, code), value_of(DBMG::MGDE, name)});
//         });
//         if (!articles.go_on([&] { return job.step(code); }))
//             break;
//     }
//     const Result result = articles.end();
//
// Nobody is asked anything meanwhile: rules hear the answer of Escape. A card that somebody changes, here or
// elsewhere, is refused. Events may be served by what go_on() calls and nowhere else, or a save of the user's
// own would become part of the import's transaction.
#pragma once

#include "database/records.h"
#include "database/transaction.h"
#include "norvo/cards/open_card.h"
#include "norvo/session/error_file.h"

#include <chrono>
#include <functional>
#include <initializer_list>
#include <map>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace norvo {

// The numbers are those of import reports.
enum class ImportOutcome { imported = 1, refused, changed, unchanged, deleted, not_deleted };

struct GivenValue {
    Field field;
    std::vector<std::byte> value;  // as stored
};

template <class Of, class Value>
GivenValue value_of(const TypedField<Of, Value>& field, stored::Given<Value> value)
{
    GivenValue given {field, std::vector<std::byte>(field.length)};
    stored::As<Value>::write(given.value, value);
    return given;
}

class CardImport {
public:
    using Fill = std::function<std::int32_t(OpenCard&)>;  // 0, a warning, or why the card is refused

    // Without a file there are no logs. A check counts and logs as the import would, and stores nothing.
    explicit CardImport(const archinfo& archive, FileSpec from = {}, Writing pass = Writing::commit);
    ~CardImport();  // as end()
    CardImport(const CardImport&) = delete;
    CardImport& operator=(const CardImport&) = delete;

    // ---- One card. `text` is what it came as; the logs keep it.

    // The one with this key is changed; without one there will be a new card.
    template <class Of> ImportOutcome take(const KeyValue<Of>& key, std::string_view text, const Fill& fill)
    {
        const auto stored = find_record(key);
        return stored.failed() ? refuse(stored.result, text) : take(stored.id, text, fill);
    }
    ImportOutcome take(std::int32_t record, std::string_view text, const Fill& fill);  // 0: a new one
    // A record of an archive without rows, or an article, over the card with its first key: what differs is
    // typed. `given` are the fields that the text had; those that mean nothing in another archive are read
    // into new cards alone, and only while nothing is posted in the company. Of the given fields that are
    // `empty` a new card keeps what the program proposes.
    ImportOutcome take(std::span<const std::byte> record, std::span<const Field> given, std::string_view text,
        std::span<const Field> empty = {});
    // With its rows, stored as it came over the card with its first key. Every code in it must exist. What
    // goes with it is written once it has its number: all of it or nothing. That may complete the text, which
    // the logs get afterwards.
    ImportOutcome take(
        Card& card, const std::string& text, const std::function<Result()>& write_with_it = {});
    // What isn't a card of its own, written by the caller: it answers what became of it, or a failure.
    ImportOutcome take(std::string_view text, const std::function<Result(ImportOutcome& done)>& write);
    Code wrong_field = 0;  // `write` may set it where it fails: the log names it
    ImportOutcome remove(
        std::span<const std::byte> record, std::string_view text);  // the card with its first key
    // Of the next card that is taken: its log says so.
    void warn(std::int32_t warning, Code field = 0);
    void warn(std::int32_t warning, const std::string& about);  // words of its own for the log
    // That one comes later: they are given back before it does.
    struct Said {
        std::int32_t code = 0;
        Code field = 0;
        std::string about = {};
        bool operator==(const Said&) const = default;
    };
    using Warnings = std::vector<Said>;
    Warnings put_off_warnings() { return std::exchange(warned, {}); }
    void warn(const Warnings& put_off);
    // One that can't even be read, at this field; `about` are words of its own for the log.
    ImportOutcome refuse(
        std::int32_t reason, std::string_view text, Code field = 0, const std::string& about = {});

    // For `fill`: types values as a person would, in whatever order they come. A field that holds its value
    // already isn't touched.
    std::int32_t type(OpenCard& card, std::span<const GivenValue> values);
    std::int32_t type(OpenCard& card, std::initializer_list<GivenValue> values)
    {
        return type(card, std::span(values.begin(), values.size()));
    }

    // The value of a field with a list whose entry the text names: "Sì", "Maschio". 0: it names none.
    std::int32_t named_entry(Code field, std::string_view text) const;
    // Its form checks it as one, or as a tax code, which firms have too.
    bool holds_vat_number(Code field) const;
    // What tells a supplier's invoices apart stands at its end: of one that is too long, that is kept.
    bool holds_document_number(Code field) const;

    // Answers true for a VAT number of another country as the card says it: only Italian ones are checked.
    std::function<bool(const CardLogic& card, Code field)> is_foreign_number;

    // For lines that know their cards by codes alone. A card that gets its code from now on, from a colleague
    // or from the program, isn't the one that a line means, and the line is refused.
    Result leave_new_cards();
    std::int32_t last_known_card() const { return last_before.value_or(0); }
    // Balances and stock come together or not at all: they are worth nothing without each other.
    bool has_all_figures = true;
    bool takes_figures();
    bool leaves_figures = false;  // they are another company's
    // A spreadsheet may have taken zeros off: a stored card keeps its texts that differ in no more.
    bool may_lack_zeros = true;
    // Whoever lists a card again wants it: its mark as deleted goes.
    bool restores_cards = false;
    // A sheet that had left from here says more than its line does, which may become what is to be taken over
    // the card; that is empty where there is none. Above 0: the line is passed over. Below: why it is
    // refused, `at` this field.
    using Join = std::function<Result(
        std::span<std::byte> line, std::span<const Field> given, std::span<const std::byte> card, Code& at)>;
    Join join;
    std::vector<Field> set_by_join;  // in new cards, though the text has no column for them
    // Before a card is removed: why it stays, `at` the field that tells. Above 0: the line is passed over.
    std::function<Result(std::span<const std::byte> line, std::span<const std::byte> card, Code& at)>
        may_remove;
    // Where the next card stands in its file. One whose code an earlier line has had, and that says something
    // else, is refused: it would write over that card.
    int line = 0;
    // The same for what isn't a card: it is refused, or to be noted once it is taken.
    bool stood_before(const std::string& code, std::string_view text, Code field = 0);
    void note_line(const std::string& code, std::string_view text);
    // Notes a refused line, so that a later one with its code is refused, too: mended, the first would write
    // over it.
    void note_refused(std::span<const std::byte> record, std::string_view text);

    // ---- Between two cards

    // Now and then it stores what was taken, lets others write, and calls `serve`, which may stop the import.
    // False when it is to end, also after a failure that concerns all cards.
    bool go_on(const std::function<bool()>& serve = {});
    // Before a person is asked: nobody can write while he thinks.
    void store();
    // Stores the last ones and closes the logs. Answers what ended the import early: the disk, the
    // connection. Cards that were lost with it count as errors.
    Result end();

    int imported = 0;  // new, changed or deleted
    int created = 0;   // of them, the new ones
    int marked = 0;    // of them, as cards to be deleted: others still need them
    int restored = 0;  // of them, which were marked so
    int unchanged = 0;
    int rewritten = 0;  // texts that stay, since the file has them as a spreadsheet writes them
    int errors = 0;
    int warnings = 0;
    std::int32_t reason = 0;  // why the last card was refused
    std::int32_t taken = 0;   // the number of the last one without rows that was stored; 0 when it wasn't
    // What the user may do with the archive's records; others are refused. Without it: everything.
    std::int32_t rights = -1;
    std::string heading;  // a line that both logs begin with, such as the names of the columns
    // The text of a card as they have it; else as it came.
    std::function<std::string(std::string_view text)> in_logs;
    struct CommonRefusal {
        std::int32_t reason = 0;
        int cards = 0;  // 0: there is none
        std::string words = {};
        std::string title = {};  // of the field that tells
    };
    CommonRefusal common_refusal() const;  // of more than half of those that were refused
    const FileSpec& error_log() const { return error_file.spec; }  // there when something is in it
    const FileSpec& warning_log() const { return message_file.spec; }

private:
    void begin_batch();
    ImportOutcome settle(ImportOutcome done, Result result, std::string_view text);
    Result save(std::int32_t record, const Fill& fill);
    Result restore(std::int32_t record);
    void tell_of_kept_values();
    void as_typed(const Field& field, std::span<std::byte> record) const;
    std::vector<Field> fields_to_take(std::span<const Field> given, std::span<const Field> empty,
        std::span<const std::byte> record, std::span<const std::byte> stored, bool is_new);
    bool is_of_another(std::int32_t stored, ConstBytes record) const;
    std::int32_t find_codes(Code of, ConstBytes record);
    std::int32_t check_unshown(std::span<const Field> fields, ConstBytes record);
    std::int32_t type_one(OpenCard& card, const GivenValue& given);
    std::string value_in_words(Code field, std::span<const std::byte> record) const;
    void log(ErrorFile& file, std::span<const Said> said, std::string_view text);
    void tell_of_others_alike();

    const archinfo& archive;
    const Writing pass;
    std::optional<OpenCard> card;
    std::optional<OpenCard> wanted;  // shows what a record looks like in the form
    int new_type = 1;
    bool has_typed = false;       // something into the card at hand
    bool stays_the_same = false;  // that card: it isn't saved
    bool comes_back = false;      // that card: it was to be deleted
    std::optional<bool> nothing_posted;
    std::optional<std::int32_t> last_before;  // the number of the last card that lines may change
    std::set<std::string> own_codes;          // of later ones: those that the lines themselves have given
    struct Line {
        int number = 0;
        std::size_t text = 0;
    };
    std::map<std::string, Line> lines;  // by the codes of their cards
    std::optional<Transaction> batch;
    std::chrono::steady_clock::time_point batch_began;
    std::vector<std::string> in_batch;  // the texts of the cards that it stores
    int created_in_batch = 0;
    Said refused;  // of the card at hand
    Warnings warned;
    std::map<std::int32_t, int> alike;  // cards with a warning that most of a list may share
    std::map<std::pair<std::int32_t, Code>, int> refusals;  // by their reasons and fields
    std::vector<GivenValue> only_read;                      // that the text has for fields which nobody types
    std::vector<std::string> asked;
    Result failure;
    ErrorFile error_file;
    ErrorFile message_file;
    std::vector<bool> local;  // fields that mean nothing in another archive, by their places
};

// Ticks too. Other fields with a list hold the code of its entry.
inline bool is_place_in_list(const auto& stored)
{
    return stored.type == item_type::raw && stored.length == 2;
}

// Two values of the field. An amount may have been stored with other decimals.
bool holds_the_same(const Field& field, std::span<const std::byte> one, std::span<const std::byte> other);
// The same of two records.
bool is_same(const Field& field, std::span<const std::byte> one, std::span<const std::byte> other);

// Why a record names a card that isn't there, or 0. `which` gets the code.
std::int32_t missing_code(Code archive, std::span<const std::byte> record, std::string* which = nullptr);

// Its text says which card is meant: cut to its length it would be another one.
bool names_card(Code archive, std::uint16_t offset);
// What a text has for a field doesn't fit into it.
bool is_too_long(std::string_view text, std::size_t length);

// "143005listino.err" at half past two.
std::string get_timestamped_fname(std::string_view name, std::string_view extension);

}
