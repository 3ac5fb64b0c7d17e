// What was confirmed stays as it was confirmed: each field of every table, card and setting that documents,
// entries, movements and orders rest on is changed after them, one at a time.
#include "common/fixed-codes.h"
#include "common/lists.h"
#include "database/archive.h"
#include "database/keys.h"
#include "database/transaction.h"
#include "kt4/platform/desktop.h"
#include "norvo/accounting/prints/schedules.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/accounting/prints/trial_balance.h"
#include "norvo/accounting/prints/vat_register.h"
#include "norvo/exchange/fatturapa.h"
#include "norvo/orders/order_print.h"
#include "norvo/sales/document_print.h"
#include "norvo/sales/quotes/quote.h"
#include "norvo/session/field_text.h"
#include "norvo/upkeep/company_settings.h"
#include "norvo/upkeep/fixed_codes.h"
#include "norvo/warehouse/movement_prints.h"
#include "norvo/warehouse/prints/stock_list.h"
#include "records/DBEF.h"
#include "records/DBFD.h"
#include "records/DBML.h"
#include "records/DBPR.h"
#include "records/DBRT.h"
#include "tests/firm/all_kinds.h"

#include <set>
#include <sstream>

namespace norvo {
namespace {

// Alters the fields of cards that later ones rest on, saves those later cards again, and compares
// the firm's papers and stored records with a reading made at the start. changes_of makes a Change
// of each field that can be typed, expect_no_move tries them out and gathers them into batches,
// and moves_after applies a batch in a transaction and reads the books once more. The followers
// say where a difference is allowed. Moves names what may move, not what is compared, so nothing
// is the strictest and figures the loosest.
enum class Moves { nothing, decimals, sheets, open, words, figures };

// What may follow a change, and why. All else stays, to the byte.
struct Follower {
    Code archive;
    // Fields go by the text that code_text makes of their codes, without the table's in front.
    std::set<std::string> fields;
    Moves moves;
    const char* reason;
};
using Tables = std::vector<std::pair<Code, const char*>>;  // each with the code of one that is in use
// The first entry with both the table and the field decides, so a field stands in one entry of its
// table only. DBCF has four entries with different fields: its CFcp is found in the one for
// sheets, its CFCR in the one for figures.
const Follower followers[] = {
    {id("TBAI"), {"AIDE", "AIrn"}, Moves::words, "a law is quoted better; a refused file goes out again"},
    {id("TBAI"), {"AIal"}, Moves::open, "an order is invoiced at the rate of that day"},
    {id("TBPG"), {"CPDE"}, Moves::words, "the terms are worded better"},
    {id("TBPG"), {"CPtp", "CPnr", "CPTG", "CPTI"}, Moves::open, "and on the terms of that day"},
    {id("TBCM"), {"CMDE"}, Moves::words, "a reason bears its name"},
    {id("TBRV"), {"RVDE"}, Moves::words, "a register bears its name"},
    {id("TBTD"), {"TDNC"}, Moves::figures, "so many copies are printed from now on"},
    {id("TBVA"), {"VAab"}, Moves::words, "the currency's sign"},
    {id("DBSK"), {"PCDE"}, Moves::words, "an account bears its name"},
    {id("DBCF"), {"CFDE", "CFlo", "CFte", "CFCB", "CFAG"}, Moves::words,
        "registers and schedules say how to find him now"},
    {id("DBCF"), {"CFuu", "CFcf", "CFCI", "CFNA", "CFPV"}, Moves::words,
        "what the document doesn't hold is the card's"},
    {id("DBCF"), {"CFin", "CFcp", "CFpr"}, Moves::sheets,
        "a movement keeps his code, and goods go where he is now"},
    {id("TBTC"), {"TCDE"}, Moves::sheets, "the delivery of a movement is worded better"},
    {id("DBCF"), {"CFCR"}, Moves::figures, "his balance goes along to the other summary account"},
    {id("TBVE"), {"VEin", "VElo", "VEcp", "VEpr", "VEpi", "VEcf", "VEal", "VEte"}, Moves::words,
        "who carries goods is found where he is now"},
    {id("DBAG"), {"AGDE", "AGFO"}, Moves::words, "an agent bears his name"},
    {id("DBMG"), {"MGDE", "MGBC", "MGCT", "_[l9"}, Moves::words,
        "the stock list and the file tell how to find it now"},
    {id("DBBZ"), {"BZBA", "BZCC", "BZCI", "BZCH"}, Moves::words,
        "who pays now must pay into the account that is there"},
    {id("DBBA"), {"BAAB", "BACA", "BAPI"}, Moves::words, "the same"},
};

class NothingMoves : public FirmOfAllKinds {
protected:
    // The three are kept apart because a change may be free to move one of them and not another.
    struct Books {
        std::string settled;  // all that has left the firm or stands in its books
        std::string movements;
        std::string open;  // orders and quotes on paper
    };
    // As a person would make it; false when it is refused.
    struct Change {
        // The table's code and the field's, such as DBMG MGEM; by this name the tests look for a
        // field among the refused. A field of a row bears the code of the table of rows.
        std::string name;
        Moves follows = Moves::nothing;
        // A change that is taken is made at least twice, once to see whether it is refused and
        // again in moves_after, so it must open its card anew each time and keep nothing from the
        // run before.
        std::function<bool()> make;
    };

    NothingMoves()
    {
        platform::set_today(
            std::chrono::year(2026) / 3 / 31);  // which stands on each page, also past midnight
        // This comes before everything(), because moves_after saves all again before it reads,
        // too. Without it the first saving itself could show as a move, and each change would be
        // blamed for it.
        EXPECT_EQ(save_all_again(), "");
        before = everything();
    }

    // Braces evaluate from left to right, so papers() goes first, and with it open_company(),
    // before the other two print.
    Books everything() { return {papers(), movements(), open_papers()}; }
    std::string movements()
    {
        // All printing gathers in the same pages; each of the three readers clears them first, or
        // it would answer with the pages of the one before, too.
        printed.pages.clear();
        for (const auto& movement : scan(DBMV::by_number()))
            print_one_mv(movement.id, WithSummary::no);  // which tells into which accounts it belongs today
        return printed.text();
    }
    // Prints the documents, registers, balances, schedules and stock lists, and adds what no page
    // has to show: the files, the terms agreed in order rows, and the bytes of stored records. The
    // files gather in a string of their own meanwhile, and so stand behind all pages in the
    // answer.
    std::string papers()
    {
        open_company();
        printed.pages.clear();
        std::string all;
        for (const auto& head : scan(DBDF::by_internal_number())) {
            Document document;
            EXPECT_GE(read_card(head.id, document), 0);
            // The record of the document's type is looked up at each printing, so a change to that
            // table reaches the page at once.
            EXPECT_EQ(print_document(document, find_record(TBTD::by_code(head[DBDF::type]))), 0);
            all += file_of(document);
        }
        // The first place without a register ends the loop.
        for (int place = 1; register_at(place); ++place)
            EXPECT_TRUE(list_regiva({.place = place, .period = {march(1), march(31)}}).ok());
        list_bilver({.dates = {{}, march(31)}});
        listcfpa({}, Counterpart::customers);
        listcfpa({}, Counterpart::suppliers);
        EXPECT_GE(StockListPanel().run({}), 0);
        // The stock list runs a second time, valued by layers, so that a change which only touches
        // that way of valuing is seen as well.
        LIMG::Options layers;
        layers.kind = LIMG::Kind::valued;
        layers.method = LIMG::Method::layers;
        EXPECT_GE(StockListPanel().run(layers), 0);
        return printed.text() + all + agreed_in<Selling>() + agreed_in<Buying>() + stored_in<DBEF::Stored>()
            + stored_in<DBFD::Stored>() + stored_in<DBLO::Stored>() + stored_in<DBML::Stored>()
            + stored_in<DBRT::Stored>() + stored_in<DBPR::Stored>() + stored_in<DBCE::Stored>()
            + stored_in<DBRC::Stored>() + stored_in<DBPM::Stored>();
    }
    // These pages are compared only where nothing or sheets is allowed; under open, words,
    // decimals and figures they may differ.
    std::string open_papers()
    {
        printed.pages.clear();
        print_orders<Selling>();
        print_orders<Buying>();
        for (const auto& head : scan(DBOF::by_number())) {
            Quote quote;
            EXPECT_GE(read_card(head.id, quote), 0);
            EXPECT_TRUE(print_quote(quote));
        }
        return printed.text();
    }
    template <class Side> static void print_orders()
    {
        for (const auto& head : scan(KeyValue<typename Side::Head>())) {
            OrderOf<Side> order;
            EXPECT_GE(read_card(head.id, order), 0);
            EXPECT_TRUE(print_order(order));
        }
    }
    // One line for each order row with article, quantity ordered, price in euro, discount and
    // quantity evaded. Other fields of the row are left out, so a move in them shows only if it
    // reaches a page.
    template <class Side> static std::string agreed_in()
    {
        std::string all;
        for (const auto& stored : scan(KeyValue<typename Side::Row>())) {
            Record<typename Side::Row> row(stored.bytes());
            const TradeRow terms {Side::fields.row, row.bytes()};
            all += row[Side::article] + ' ' + row[Side::ordered].typed().text() + ' '
                + terms[&OfRow::price].euro.text() + ' ' + terms[&OfRow::discount] + ' '
                + row[Side::evaded].typed().text() + '\n';
        }
        return all;
    }
    // A field a line.
    template <class Of> static std::string stored_in()
    {
        std::string all;
        for (const auto& card : scan(KeyValue<Of>()))
            for (const Field& field : database::find_archive(Of::code)->fields) {
                all += code_text(Of::code) + ' ' + code_text(field.id) + ' ';
                // Bytes are written as numbers with a point behind each, so that neighbours can't
                // run together: 1 and 12 give 1.12. while 11 and 2 give 11.2. and any byte that
                // differs is seen, printable or not.
                for (const std::byte byte : field.in(card.bytes()))
                    all += std::to_string(static_cast<int>(byte)) + '.';
                all += '\n';
            }
        return all;
    }

    // As if somebody corrected a word in each; answers what was refused.
    std::string save_all_again()
    {
        // Each part answers with an empty text when all its cards were saved, so an empty sum
        // means that nothing was refused.
        std::string refused = save_again<DBDF::Stored>() + save_again<DBOR::Stored>()
            + save_again<DBAQ::Stored>() + save_again<DBOF::Stored>() + save_again<DBMV::Stored>()
            + save_again<DBCE::Stored>() + save_again<DBPM::Stored>();
        for (const auto& head : all(DBPN::by_number())) {
            JournalEntry entry;
            const Result read = read_entry(head[DBPN::number], entry);
            // An entry that can't be read isn't written; the answer of the reading then stands for
            // that of the writing and is reported in its place.
            if (const Result written = read.ok() ? write_entry(entry) : read; !written.ok())
                refused += "\n  " + head[DBPN::reason] + ": " + std::to_string(written.code);
        }
        return refused;
    }
    template <class Of> std::string save_again()
    {
        // The numbers are gathered first, so that no card is saved while the scan still walks the
        // same table.
        std::vector<std::int32_t> cards;
        for (const auto& card : scan(KeyValue<Of>()))
            cards.push_back(card.id);
        std::string refused;
        Sheet sheet(archive(Of::code));
        for (const std::int32_t card : cards) {
            if constexpr (std::same_as<Of, DBMV::Stored>)
                if (record_by_id<Of>(card)[DBMV::automatic])
                    continue;  // it follows its document
            sheet.edit(card);
            // Nothing was typed, so the mark is set by hand for the card to be saved as a changed
            // one.
            sheet.fields().changed = true;
            // Warnings are answered with yes, so what remains is a refusal.
            std::int32_t answer = sheet.card.check([](std::int32_t) { return true; });
            // A good answer may be above zero; the smaller of it and 0 turns that into 0 and
            // leaves an error as it is: 17 becomes 0, while -3 stays -3.
            if (answer == 0)
                answer = std::min<std::int32_t>(sheet.card.save(), 0);
            if (answer != 0)
                refused += "\n  " + code_text(Of::code) + ' ' + std::to_string(card) + ": "
                    + std::to_string(answer);
        }
        return refused;
    }
    static std::string file_of(const Document& document)
    {
        InvoiceData invoice;
        fatturapa::Built built;
        // A document that can't be gathered or built gives an empty text instead of a failure, for
        // not each of them becomes a file. If a change makes one buildable, or no longer so, that
        // shows as a difference.
        if (!gather_invoice(document, invoice).ok()
            || !fatturapa::build(invoice, 1, fatturapa::Version::v1_2, built).ok())
            return {};
        // Breaks the file into lines, so that difference() can show the one place that moved
        // rather than the whole file.
        std::ranges::replace(built.xml, '>', '\n');
        return built.xml;
    }

    // Amounts, which have decimals; words may have numbers.
    static std::string figures_of(const std::string& text)
    {
        std::istringstream words(text);
        std::string figures;
        // A figure has a comma inside and a digit at both ends: 1.234,50 is taken, while 2026 and
        // a word such as Roma, with its comma at the end are not.
        for (std::string word; words >> word;)
            if (word.find(',') != word.npos && is_digit(word.back()) && is_digit(word.front()))
                figures += word + '\n';
        return figures;
    }
    // Makes amounts equal that differ only in how many decimals are shown: 1,50 and 1,5000 both
    // become 1,5. Each word goes on a line of its own, so the spaces between columns don't count
    // either.
    static std::string without_zeros(const std::string& text)
    {
        std::istringstream words(text);
        std::string all;
        for (std::string word; words >> word;) {
            if (word.find(',') != word.npos)
                word.erase(word.find_last_not_of("0,") + 1);
            all += word + '\n';
        }
        return all;
    }
    // An empty answer means that nothing moved which must not. For figures nothing is compared,
    // for words only the amounts on settled papers, for decimals these papers without closing
    // zeros; sheets leaves out the movements, open leaves out orders and quotes, and nothing
    // leaves out none of the three.
    std::string difference(Moves allowed, const Books& now) const
    {
        if (allowed == Moves::figures)
            return {};
        if (allowed == Moves::words)
            return difference(figures_of(before.settled), figures_of(now.settled));
        if (allowed == Moves::decimals)
            return difference(without_zeros(before.settled), without_zeros(now.settled));
        if (allowed == Moves::sheets)
            return difference(before.settled, now.settled) + difference(before.open, now.open);
        const std::string moved
            = difference(before.settled, now.settled) + difference(before.movements, now.movements);
        return allowed == Moves::open ? moved : moved + difference(before.open, now.open);
    }
    // The first change decides by its follows what may move for all of them, so changes that are
    // given together must agree in it. They share one transaction, which isn't committed, so the
    // next ones start from the same firm.
    std::string moves_after(std::span<const Change* const> changes)
    {
        const Transaction undone;
        for (const Change* change : changes)
            change->make();
        // The later cards are saved between the change and the reading, for that is when a changed
        // table could creep into them. What can't be saved any more goes into the answer and so
        // counts as a move.
        const std::string refused = save_all_again();
        return refused + difference(changes.front()->follows, everything());
    }
    // Answers those that were refused. Of so many that nothing may follow the books are read once, and after
    // each of them only when something moves.
    std::set<std::string> expect_no_move(const std::vector<Change>& changes, std::size_t at_once);
    std::vector<Change> changes_of(Code code, std::int32_t number);
    std::set<std::string> change_each(const Tables& cards);

    // The first lines that differ.
    static std::string difference(const std::string& before, const std::string& after)
    {
        std::istringstream one(before), other(after);
        std::string a;
        std::string b;
        do {
            // A getline on a stream that has ended leaves its string untouched. Without the
            // clearing the shorter text would seem to repeat its last line for ever after.
            a.clear();
            b.clear();
            std::getline(one, a);
            // The loop goes on while either text has lines, so a text that is longer than the
            // other differs at its first further line that isn't empty.
            std::getline(other, b);
        } while (a == b && (one || other));
        return a == b ? "" : "\n  " + a + "\n  " + b;
    }

    // Read once by the constructor and not changed afterwards; each later reading is compared with
    // this one.
    Books before;
};

// ---- Another value, of any type

std::string another_code(Code archive, const std::string& than)
{
    const database::Archive& table = *database::find_archive(archive);
    // Only the first segment of the first key is taken as the code.
    const auto& code = database::key_of(table, 1).segments[0];
    std::vector<std::byte> record(table.length);
    std::string other;  // the one before, if there is any: it may well be of the same kind
    // An empty code stands before all others, so the first one found will do.
    bool is_behind = than.empty();
    database::Walk walk(archive, 1, {}, {}, 0);
    // The loop stops at the wanted code if one came before it, else at the next. Of A, B and C it
    // answers A for B, and B for A. If the table holds no other code the answer is empty, and if
    // the code isn't there at all it is the last one.
    while ((other.empty() || !is_behind) && walk.next(record) != 0) {
        const std::string found = field_text(std::span(record).subspan(code.offset, code.length));
        is_behind = is_behind || found == than;
        if (found != than)
            other = found;
    }
    return other;
}

void alter(FormValues& form, Code archive, const Kt2DataItem& item)
{
    const FieldId field(item.id);
    const auto& references = database::find_archive(archive)->references;
    // A reference is recognised by where its field begins in the record, not by its name.
    const auto reference = std::ranges::find(references, item.offset, &database::Reference::offset);
    // The order of the cases counts. A text that refers to a table must be caught first, to get a
    // code that exists there; any other text becomes 7, or 8 if it was 7. Fixed figures grow by
    // one. Of the rest, what is longer than eight bytes is taken for an amount and gets one euro
    // more, and the others are numbers: 1 becomes 2, and 5 becomes 1.
    if (item.type == item_type::text && reference != references.end())
        form.set_text(field, another_code(reference->archive, form.text(field)));
    else if (item.type == item_type::text)
        form.set_text(field, form.text(field) == "7" ? "8" : "7");
    else if (item.type == item_type::fixed)
        stored::As<Dec>::write(form.value(field), stored::As<Dec>::read(form.value(field)) + 1);
    else if (item.length > 8)
        stored::As<rules::LireEuro>::write(
            form.value(field), sum(stored::As<rules::LireEuro>::read(form.value(field)), euro(1)));
    else
        form.set_number(field, form.number(field) == 1 ? 2 : 1);
}

// Takes the fields of a card or of one row. The value goes the way of typed ones, through typed(),
// the check of the card and the saving, and the first refusal ends it, so a refused value isn't
// saved.
bool type_another(Sheet& sheet, auto& values, Code archive, const Kt2DataItem& item)
{
    alter(values, archive, item);
    return !refuses(values.typed(FieldId(item.id)))
        && sheet.card.check([](std::int32_t) { return true; }) == 0 && sheet.card.save().ok();
}

}

std::set<std::string> NothingMoves::expect_no_move(const std::vector<Change>& changes, std::size_t at_once)
{
    std::set<std::string> refused;
    std::vector<const Change*> waiting;
    // Compares all that wait at once, and only when something moved goes through them again one by
    // one to find out which it was.
    const auto compare = [&] {
        if (waiting.empty() || moves_after(waiting).empty())
            return waiting.clear();
        std::string names;
        for (const Change* const& change : waiting) {
            names += change->name + ' ';
            // The span covers the pointer within waiting itself, which is why the loop takes it by
            // reference.
            EXPECT_EQ(moves_after({&change, 1}), "") << change->name;
        }
        // Changes may move something together though none does alone. Then no line above has
        // failed, and this one names the batch.
        EXPECT_TRUE(HasFailure()) << "Together: " << names;
        waiting.clear();
    };
    for (const Change& change : changes) {
        bool is_taken = false;
        {
            // The trial has a transaction of its own, which ends with this block, before
            // moves_after begins another.
            const Transaction undone;
            is_taken = change.make();
        }
        if (!is_taken) {
            refused.insert(change.name);
        } else if (change.follows == Moves::nothing || change.follows == Moves::decimals) {
            // Points into changes, which the caller keeps until the last comparison is done.
            waiting.push_back(&change);
            if (waiting.size() == at_once)
                compare();
        } else {
            // A change with followers goes alone, since its own rule decides what is compared.
            const Change* const alone = &change;
            EXPECT_EQ(moves_after({&alone, 1}), "") << change.name;
        }
    }
    // The last batch is mostly smaller than at_once and would otherwise not be compared at all.
    compare();
    return refused;
}

// A field without an entry may move nothing, so a new field is held to the strictest rule until
// somebody enters it among the followers.
static Moves followers_of(Code archive, const std::string& field)
{
    const auto follower = std::ranges::find_if(
        followers, [&](const Follower& one) { return one.archive == archive && one.fields.contains(field); });
    return follower == std::end(followers) ? Moves::nothing : follower->moves;
}

// Of each field that can be typed, on the card and in its first row.
std::vector<NothingMoves::Change> NothingMoves::changes_of(Code code, std::int32_t number)
{
    const archinfo& table = archive(code);
    std::vector<Change> changes;
    const auto add = [&](Code of, const Kt2DataItem& item, const auto& values) {
        const std::string field = code_text(item.id);
        // The change is made after this function has returned, so field and picker are copied into
        // it. The picker fetches the values from the sheet that is open at that time; values taken
        // from the sheet below would belong to one that is gone by then.
        changes.push_back({code_text(of) + ' ' + field, followers_of(of, field), [=, this, &table] {
                               Sheet sheet(table);
                               EXPECT_EQ(sheet.card.show(number), 0);
                               EXPECT_GE(sheet.card.edit(), 0);
                               return type_another(sheet, values(sheet), of, item);
                           }});
    };
    Sheet sheet(table);
    EXPECT_EQ(sheet.card.show(number), 0);
    // Only fields that the form has and allows to be typed are tried.
    for (const Kt2DataItem& item : table.layout)
        if (sheet.fields().has(item.id) && sheet.fields().allowed(item.id))
            add(code, item, [](Sheet& card) -> CardLogic& { return card.fields(); });
    // Rows count from 1, and the first stands for all; a card without any gives no changes of row
    // fields.
    const bool has_rows = sheet.fields().card->rows() > 0;
    for (const Kt2DataItem& item : table.row_layout)
        if (has_rows && sheet.fields().rows()[1].has(item.id))
            add(database::find_archive(code)->rows, item,
                [](Sheet& card) -> Row& { return card.fields().rows()[1]; });
    // A card without a single change would let its test pass with nothing tried.
    EXPECT_FALSE(changes.empty()) << code_text(code);
    return changes;
}

std::set<std::string> NothingMoves::change_each(const Tables& cards)
{
    std::set<std::string> refused;
    for (const auto& [code, key] : cards) {
        // The key's text is looked up in the first key, and a code that the firm doesn't have
        // fails here rather than go by unnoticed.
        const std::int32_t number = ZRTKey2RecID(code, 1, key_bytes(key));
        EXPECT_GT(number, 0) << code_text(code) << ' ' << key;
        // A table is tried in batches of three, any other card in batches of eight. The size
        // decides only how many changes share one reading of the books, not what is found. A field
        // counts as refused when one of the listed cards refuses it, even if another took it.
        refused.merge(expect_no_move(changes_of(code, number), archive(code).is_table() ? 3 : 8));
    }
    return refused;
}

// Asks only that the wanted ones were refused; what else was refused isn't reported.
static void expect_among(const std::set<std::string>& refused, std::initializer_list<const char*> wanted)
{
    for (const char* field : wanted)
        EXPECT_TRUE(refused.contains(field)) << field;
}

// A table may stand here several times, as TBAI does, with one code after the other to be changed.
// The test of the tables that others rest on reads these four lists, too, so a table that is taken
// out must go elsewhere.
const Tables of_ledger {{id("TBAI"), "22"}, {id("TBAI"), "22D4"}, {id("TBAI"), "N2.2"},
    {id("TBPG"), "RB3060"}, {id("TBCC"), "FV"}, {id("TBCC"), "INC"}, {id("TBRV"), "V1"}};
const Tables of_trade {{id("TBCM"), "VEN"}, {id("TBCM"), "INIZ"}, {id("TBTD"), "FT"}, {id("TBVA"), "US"},
    {id("TBDE"), "01"}, {id("TBMA"), "01"}};
const Tables of_carriage {{id("TBTC"), "02"}, {id("TBVE"), "01"}, {id("TBSC"), "S1"}, {id("TBQA"), "20"},
    {id("TBQC"), "PROF"}, {id("TBCB"), "AM"}};
const Tables of_groups {
    {id("TBCT"), "BAR001"}, {id("TBTP"), "ME"}, {id("TBZO"), "NE"}, {id("TBRG"), "PIAZ"}, {id("TBCP"), "P1"}};

TEST_F(NothingMoves, when_a_table_of_the_ledger_is_changed)
{
    expect_among(change_each(of_ledger), {"TBCC CATI", "TBCC CApa", "TBCC CAGI", "TBRV RVti"});
}

TEST_F(NothingMoves, when_a_table_of_trade_is_changed)
{
    expect_among(change_each(of_trade), {"TBCM CMTP", "TBCM CMme"});
}

TEST_F(NothingMoves, when_a_carrier_a_fee_or_a_kind_of_asset_is_changed)
{
    // Which fields are refused makes no difference here; those that are taken must still move
    // nothing.
    static_cast<void>(change_each(of_carriage));
}

TEST_F(NothingMoves, when_a_category_a_zone_or_a_group_is_changed)
{
    static_cast<void>(change_each(of_groups));
}

// Whoever adds a table finds out here: it belongs to the tables above, or rests on others itself.
TEST(TablesThatOthersRestOn, are_all_changed)
{
    static constexpr const char* others[]
        = {"TBUT", "TBPU", "TBXF",           // the firm, its users and its fixed codes
            "TBLQ", "TBPI", "TBIC", "TBDP",  // what the settlement writes
            "TBXE", "TBCO", "TBCR", "TBMM", "TBNC", "TBOL", "TBMF", "TBGS"};  // no paper here shows them
    // Only codes that begin with TB are asked for, and one of the five lists must have each of
    // them.
    for (const database::Archive& table : database::archives()) {
        const std::string code = code_text(table.code);
        const auto has_it = [&](const Tables& tables) {
            return std::ranges::find(tables, table.code, &Tables::value_type::first) != tables.end();
        };
        EXPECT_TRUE(!code.starts_with("TB") || std::ranges::find(others, code) != std::end(others)
            || has_it(of_ledger) || has_it(of_trade) || has_it(of_carriage) || has_it(of_groups))
            << code;
    }
}

TEST_F(NothingMoves, when_an_account_or_a_bank_is_changed)
{
    static_cast<void>(
        change_each({{id("DBSK"), "40.01.001"}, {id("DBBZ"), "BANCA"}, {id("DBBA"), "B00001"}}));
}

TEST_F(NothingMoves, when_an_article_or_a_kit_is_changed)
{
    // It is enough that one of the two articles refuses this field.
    expect_among(change_each({{id("DBMG"), "TAZ"}, {id("DBMG"), "BAR"}}), {"DBMG MGEM"});
}

TEST_F(NothingMoves, when_a_customer_a_supplier_or_an_agent_is_changed)
{
    static_cast<void>(change_each({{id("DBCF"), "C00003"}, {id("DBCF"), "F00005"}, {id("DBAG"), "A1"}}));
}

TEST_F(NothingMoves, when_a_price_that_was_agreed_is_changed)
{
    std::vector<Change> changes;
    for (const auto& [code, card] : {std::pair(DBLI::code, find_record(DBLI::by_number(1)).id),
             std::pair(DBCS::code, find_record(DBCS::by_partner(hotel)).id),
             std::pair(DBAC::code, find_record(DBAC::by_code("ACC")).id)})
        std::ranges::move(changes_of(code, card), std::back_inserter(changes));
    // Prices of a list aren't opened as a card here; one change sets the price of each article in
    // list 1 to 99 euro, and there is nothing that could refuse it.
    changes.push_back({"DBLP price", Moves::nothing, [] {
                           for (const auto& price : all(DBLP::by_list(1)))
                               change(DBLP::by_list(1, price[DBLP::article]),
                                   [](auto& now) { now.set(DBLP::price, euro(99)); });
                           return true;
                       }});
    // With one at a time each change is compared by itself.
    static_cast<void>(expect_no_move(changes, 1));
}

namespace {

void alter(bool& option)
{
    option = !option;
}
void alter(std::int32_t& option)
{
    option = option == 1 ? 2 : 1;
}
void alter(std::string& option)
{
    option = option == "4" ? "10" : "4";
}
void alter(rules::LireEuro& option)
{
    option = sum(option, euro(1));
}
// Takes the options for which there is no function above. A choice becomes 2 if it was 1 and else
// 1; a type that isn't a choice stays as it is.
template <class Choice> void alter(Choice& option)
{
    if constexpr (std::is_enum_v<Choice>)
        option = static_cast<Choice>(static_cast<int>(option) == 1 ? 2 : 1);
}

}

TEST_F(NothingMoves, when_a_setting_is_changed)
{
    int options = 0;
    // The options are counted first, for a change knows its option only by the place at which
    // each() comes to it.
    XAZI::Options().each([&](auto&) { ++options; });
    std::vector<Change> changes;
    // The place is counted afresh at each run: with changed at 2, the third option is altered and
    // the others pass by.
    for (int changed = 0; changed < options; ++changed)
        changes.push_back({"option " + std::to_string(changed), Moves::decimals, [changed] {
                               CompanySettings panel;
                               panel.prepare();
                               // Kept to tell whether the altered option is one of the four
                               // compared below. Such a change answers false before it is run, and
                               // so counts as refused instead of as a move.
                               const XAZI::Options usual = panel.options;
                               int place = 0;
                               panel.options.each([&](auto& option) {
                                   if (place++ == changed)
                                       alter(option);
                               });
                               // With these documents have more lines, or show all amounts otherwise.
                               return panel.options.quantity_subtotals == usual.quantity_subtotals
                                   && panel.options.lot_printing == usual.lot_printing
                                   && panel.options.euro_decimals == usual.euro_decimals
                                   && panel.options.lire_decimals == usual.lire_decimals
                                   && panel.refusal().code == 0 && panel.run(panel.options).ok();
                           }});
    static_cast<void>(expect_no_move(changes, 3));
}

TEST_F(NothingMoves, when_a_fixed_code_is_changed)
{
    const archinfo& codes = archive(TBXF::code);
    std::vector<Change> changes;
    for (const Kt2DataItem& item : codes.layout)
        changes.push_back({"TBXF " + code_text(item.id), Moves::nothing, [&codes, item] {
                               EXPECT_GE(ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes), 0);
                               Record<TBXF::Stored> record(zrt_udp.fixed_codes);
                               // The page works on the bytes of record, so what is altered there
                               // is what gets written below.
                               FormValues page(LockCard(codes, record.bytes()));
                               alter(page, TBXF::code, item);
                               return check_fixed_code(page, item.id) == 0
                                   && ZRTPutRecordFromRecID(TBXF::code, 1, record.bytes()).ok();
                           }});
    static_cast<void>(expect_no_move(changes, 8));

    Record<TBXF::Stored> record(zrt_udp.fixed_codes);
    FormValues page(LockCard(codes, record.bytes()));
    page.set(TBXF::reverse_charge_customer, bar);
    EXPECT_EQ(check_fixed_code(page, TBXF::reverse_charge_customer.id), refusal::customer_has_items)
        << "purchases would stand among his sales";
}

}
