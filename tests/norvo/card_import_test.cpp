/*
 * Tries the import of cards against a copy of the seed emilia, and the reading of text lines
 * without any database. The card tests give a CardImport one record or set of values at a time,
 * compare the outcome it answers, and read the archive back to see what was really stored. Between
 * them they cover the log and the counters, the giving of numbers, cards that others add or lock,
 * and refusals that come from the card or from the database. Where the log or the counters are
 * checked, end() is called first.
 */
#include "norvo/cards/card_import.h"

#include "card_fixture.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/stock.h"
#include "database/protocol.h"
#include "kt4/files/replace.h"
#include "norvo/cards/field_checks.h"
#include "norvo/session/text_lines.h"
#include "records/DBAQ.h"
#include "records/DBCF.h"
#include "records/DBMG.h"
#include "records/DBRA.h"

namespace norvo {

class CardImports : public Cards {
protected:
    CardImports()
        : Cards("emilia")
    {
        install_field_checks();
    }

    // Reads the archive anew at each call, so a copy taken earlier doesn't follow later changes.
    static Filed<DBCF::Stored> stored(std::string_view code) { return find_record(DBCF::by_code(code)); }

    // As a file brings it that has these columns.
    ImportOutcome take(CardImport& cards, const Record<DBCF::Stored>& customer, std::string_view text)
    {
        // Only these five fields count as brought by the file. Whatever else differs in the
        // customer's record is not to be written. The text is the line that the log repeats when
        // the card is refused.
        static constexpr Field columns[] = {DBCF::CFCD, DBCF::CFDE, DBCF::CFai, DBCF::CFPI, DBCF::CFf1};
        return cards.take(ConstBytes(customer.bytes()), columns, text);
    }

    const FileSpec file = scratch / "clienti.txt";
};

TEST_F(CardImports, change_what_differs_add_what_is_missing_and_keep_what_is_refused)
{
    Record<DBCF::Stored> bar = stored("C00001");
    CardImport cards(archive(DBCF::code), file);
    cards.heading = "CFCD\tCFDE";
    EXPECT_EQ(take(cards, bar, "same"), ImportOutcome::unchanged);
    // A posting made after bar was read: the archive now has 250 in open items. bar gets 7 there,
    // but that field isn't among the columns, so 250 must survive the import of the new name.
    auto now = stored("C00001");
    now.set(DBCF::open_items, {0, 250});
    ASSERT_GE(store_record(now), 0);
    bar.set(DBCF::CFDE, "Bar Aurora Srl").set(DBCF::open_items, {0, 7});
    EXPECT_EQ(take(cards, bar, "changed"), ImportOutcome::changed);

    Record<DBCF::Stored> baker;
    baker.set(DBCF::CFCD, "C00077").set(DBCF::CFDE, "Forno Neri");
    EXPECT_EQ(take(cards, baker, "new"), ImportOutcome::imported);
    // The refusal comes from ZZ, which the table for this field doesn't have. The next card
    // empties the field again, because baker is used over and over and would otherwise be refused
    // for the same reason.
    baker.set(DBCF::CFCD, "C00078").set(DBCF::CFai, "ZZ");
    EXPECT_EQ(take(cards, baker, "C00078\tForno Neri"), ImportOutcome::refused);
    baker.set(DBCF::CFCD, "C00079").set(DBCF::CFai, "").set(DBCF::CFPI, "123");
    EXPECT_EQ(take(cards, baker, "a warning"), ImportOutcome::imported);
    ASSERT_EQ(cards.end(), 0);

    EXPECT_EQ(stored("C00001")[DBCF::CFDE], "Bar Aurora Srl");
    EXPECT_EQ(stored("C00001")[DBCF::open_items].euro, 250) << "a figure of postings isn't brought back";
    EXPECT_EQ(stored("C00077")[DBCF::CFDE], "Forno Neri");
    EXPECT_FALSE(has_record(DBCF::by_code("C00078")));
    // Changed cards count as imported too: C00001, C00077 and C00079 make three. The first take is
    // the unchanged one and C00078 the error.
    EXPECT_EQ(
        std::tuple(cards.imported, cards.unchanged, cards.errors, cards.warnings), std::tuple(3, 1, 1, 2));
    const std::string log = contents_of(cards.error_log());
    // The log opens with the heading, separates its lines with a carriage return, and ends with
    // the refused line as it was given, although C00079 was taken after it.
    EXPECT_TRUE(log.starts_with("CFCD\tCFDE\r// Archivio: DBCF")) << log;
    EXPECT_NE(log.find("// " + form_error_text(refusal::not_in_table)), log.npos) << log;
    EXPECT_NE(log.find("Aliquota IVA"), log.npos) << log;
    EXPECT_TRUE(log.ends_with("\rC00078\tForno Neri\r")) << log;
}

TEST_F(CardImports, give_numbers_only_to_customers_without_one)
{
    // Each party gets a CardImport of its own, which goes out of scope before the next one starts.
    // What carries over from one to the next is therefore in the archive or the session, not in
    // the import.
    const auto import = [this](Writing pass, const char* code, const char* name) {
        CardImport cards(archive(DBCF::code), file, pass);
        Record<DBCF::Stored> party;
        party.set(DBCF::CFCD, code).set(DBCF::CFDE, name);
        EXPECT_EQ(take(cards, party, name), ImportOutcome::imported) << name;
    };
    import(Writing::commit, "c00500", "Uno");
    import(Writing::check, "C", "Nessuno");
    import(Writing::commit, "C", "Due");
    import(Writing::commit, "C00100", "Tre");
    import(Writing::commit, "F", "Quattro");
    // The small c of c00500 is stored as a capital. The checking pass uses up no number, so Due
    // gets 501, the one after 500. C00100 keeps its own code and doesn't set the count back, and F
    // goes on with 502, so both letters share one series.
    for (const auto& [code, name] :
        {std::pair("C00500", "Uno"), {"C00501", "Due"}, {"C00100", "Tre"}, {"F00502", "Quattro"}})
        EXPECT_EQ(stored(code)[DBCF::CFDE], name) << code;
}

TEST_F(CardImports, leave_cards_that_got_their_code_meanwhile)
{
    CardImport cards(archive(DBCF::code), file);
    // Called before the first take, so that cards already there, such as C00001, can be told from
    // those added later. The import may still change the former and the ones it added itself.
    ASSERT_GE(cards.leave_new_cards(), 0);
    const auto named = [](const char* code, const char* name) {
        return Record<DBCF::Stored>().set(DBCF::CFCD, code).set(DBCF::CFDE, name);
    };
    EXPECT_EQ(take(cards, named("C00500", "Uno"), ""), ImportOutcome::imported);
    EXPECT_EQ(take(cards, named("C00500", "Uno Srl"), ""), ImportOutcome::changed) << "the file's own";
    cards.line = 3;
    EXPECT_EQ(take(cards, named("", "Senza codice"), "C"), ImportOutcome::imported);
    cards.line = 4;
    EXPECT_EQ(take(cards, named("C00501", "Altro"), "C00501"), ImportOutcome::refused);
    // Added straight to the archive, past the import, as another user would. The import may then
    // neither change nor delete it.
    auto colleagues = named("C00600", "Di un collega");
    ASSERT_GE(add_card(colleagues), 0);
    EXPECT_EQ(take(cards, named("C00600", "Altro"), ""), ImportOutcome::refused);
    EXPECT_EQ(cards.remove(colleagues.bytes(), ""), ImportOutcome::not_deleted);
    EXPECT_EQ(take(cards, named("C00001", "Bar Aurora Srl"), ""), ImportOutcome::changed);
    ASSERT_EQ(cards.end(), 0);
    for (const auto& [code, name] :
        {std::pair("C00500", "Uno Srl"), {"C00501", "Senza codice"}, {"C00600", "Di un collega"}})
        EXPECT_EQ(stored(code)[DBCF::CFDE], name) << code;
}

TEST_F(CardImports, leave_a_card_that_a_colleague_changes)
{
    // A lock belongs to a session, so a second login takes it and the first session is then made
    // current again for the import. Reading C00001 still works while it is locked; only the change
    // is refused, and C00002 isn't affected.
    const std::int32_t mine = database::client_session();
    ASSERT_GT(ZRTInternalLogin(0), 0);
    ASSERT_EQ(ZRTLock(DBCF::code, stored("C00001").id), 0);
    database::use_client_session(mine);
    CardImport cards(archive(DBCF::code));
    Record<DBCF::Stored> bar = stored("C00001");
    EXPECT_EQ(take(cards, bar.set(DBCF::CFDE, "Altro"), ""), ImportOutcome::refused);
    EXPECT_EQ(take(cards, stored("C00002").set(DBCF::CFDE, "Altro"), ""), ImportOutcome::changed);
    EXPECT_EQ(cards.end(), 0);
    EXPECT_EQ(stored("C00001")[DBCF::CFDE], "Bar Aurora");
}

TEST_F(CardImports, take_back_what_the_database_alone_refuses)
{
    Record<DBMG::Stored> screw;
    screw.set(DBMG::MGCD, "VITE").set(DBMG::description, "Vite").set(DBMG::unit, "PZ");
    ASSERT_GT(add_card(screw), 0);
    WholeCard<DBAQ::Stored, DBRA::Stored> quote;
    // The quote's row refers to the article, which puts its unit in use. Changing PZ to KG is then
    // refused, and the new name in the same record must not be stored either.
    quote.rows.emplace_back().set(DBRA::article, "VITE");
    ASSERT_GT(add_card(quote), 0);
    CardImport cards(archive(DBMG::code), file);
    const auto import = [&](const char* unit, const char* name) {
        static constexpr Field columns[] = {DBMG::MGCD, DBMG::description, DBMG::unit};
        screw.set(DBMG::unit, unit).set(DBMG::description, name);
        return cards.take(ConstBytes(screw.bytes()), columns, name);
    };
    EXPECT_EQ(import("KG", "Viti sfuse"), ImportOutcome::refused);
    EXPECT_EQ(cards.reason, refusal::unit_in_use);
    EXPECT_EQ(find_record(DBMG::by_code("VITE"))[DBMG::description], "Vite");
    EXPECT_EQ(import("PZ", "Vite lunga"), ImportOutcome::changed);
    ASSERT_EQ(cards.end(), 0);
    EXPECT_EQ(find_record(DBMG::by_code("VITE"))[DBMG::description], "Vite lunga");
}

TEST_F(CardImports, type_values_in_whatever_order_they_come)
{
    CardImport articles(archive(DBMG::code), file);
    const auto take = [&](std::initializer_list<GivenValue> values) {
        return articles.take(
            DBMG::by_code("VITE"), "", [&](OpenCard& card) { return articles.type(card, values); });
    };
    // The values come in an awkward order: the conversion before the second unit it belongs to,
    // and the code last. The text after << is evaluated only on failure; it ends the import first
    // and then shows the log.
    ASSERT_EQ(take({value_of(DBMG::conversion, 12), value_of(DBMG::second_unit, "CF"),
                  value_of(DBMG::vat_code, "22"), value_of(DBMG::description, "Vite"),
                  value_of(DBMG::sale_price, {0, 10}), value_of(DBMG::MGCD, "VITE")}),
        ImportOutcome::imported)
        << (articles.end().code, contents_of(articles.error_log()));
    ASSERT_EQ(articles.end(), 0);
    const auto screw = find_record(DBMG::by_code("VITE"));
    // 10 with VAT at 22% gives 12,2, a price that wasn't among the values given.
    EXPECT_EQ(screw[DBMG::price_with_vat].euro, rules::Dec::typed("12,2"))
        << "as the article's card works it out";
    EXPECT_EQ(screw[DBMG::conversion], 12);

    // The article exists by now, and the same import goes on taking cards after end(). Both units
    // would be PZ, which is refused.
    EXPECT_EQ(take({value_of(DBMG::second_unit, "PZ"), value_of(DBMG::unit, "PZ")}), ImportOutcome::refused);
    EXPECT_EQ(articles.reason, refusal::units_alike);
}

// ---- Lines of text

TEST(TextLine, fills_fields_of_fixed_width)
{
    // getfield moves rest forward past the tab. ABC fills the three places offered and DEFG is
    // dropped, while the fourth place of first stays blank. The empty field between the tabs
    // leaves the two dots as they were, and X is followed by blanks.
    std::string_view rest = "ABCDEFG\t\tX";
    std::string first = "    ", second = "..", third = "   ";
    getfield(rest, std::span(first).first(3));
    getfield(rest, second);
    getfield(rest, third);
    EXPECT_EQ(first + second + third, "ABC ..X  ");
    // The size counts the closing zero: 9 covers all eight characters, but 4 reads only 12/, which
    // leaves 12 once the slash is dropped.
    EXPECT_EQ(string_copy_to_integer_cstring("12/34/56", 9), "123456");
    EXPECT_EQ(string_copy_to_integer_cstring("12/34/56", 4), "12");
}

TEST(TextLine, has_any_end_and_any_set_of_characters)
{
    const Scratch scratch;
    const std::string path = scratch / "righe.txt";
    // The character set is found line by line: the first text has é once in UTF-8 and once in Mac
    // Roman, the second mixes Latin-1 with UTF-8. The byte order mark isn't part of the first
    // line, and a line end at the close of the text adds no empty line.
    const std::pair<std::string_view, std::vector<std::string>> cases[] = {
        {"\xEF\xBB\xBFperch\xC3\xA9\r\nperch\x8E\rultima", {"perché", "perché", "ultima"}},
        {"caff\xE8\nPerch\xC3\xA9 90\xC2\xB0\n", {"caffè", "Perché 90°"}},
        {"Citt\xE0", {"Città"}},
    };
    for (const auto& [text, expected] : cases) {
        ASSERT_EQ(replace_file(path, std::as_bytes(std::span(text))), 0);
        TextLines lines(path);
        std::vector<std::string> read;
        while (const std::string* line = lines.next())
            read.push_back(*line);
        EXPECT_EQ(read, expected);
        // next() answers null when the lines run out, so a result of 0 confirms that reading ended
        // there without an error.
        EXPECT_EQ(lines.result(), 0);
        EXPECT_EQ(lines.number(), std::ssize(expected));
    }
    // A missing file is already known after construction, without a call of next().
    EXPECT_EQ(TextLines(scratch / "nessuno").result(), file_error::not_found);
}

}
