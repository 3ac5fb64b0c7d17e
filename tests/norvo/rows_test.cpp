/*
 * Checks the rows of a card, from the rules behind them to the keys that reach them in a window.
 * Most tests use a split: a card coded SEDE whose rows give centres (RHCC) their shares (RHPC),
 * with the total in DRTP. Some drive an OpenCard directly; those about locked, refused and
 * inserted rows save a split, open it in a window and play keys and clicks. The last ones leave
 * cards aside and follow description texts as they are cut into lines, joined again, pasted and
 * edited.
 */
#include "common/ledger.h"
#include "norvo/cards/rows.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "database/records.h"
#include "desk_fixture.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/opening.h"
#include "norvo/trade/row_windows.h"
#include "records/DBDR.h"
#include "records/DBRH.h"
#include "records/DBSK.h"
#include "records/TBCR.h"

namespace norvo {

using DBDR::FM03::DRTP;
using DBRH::RHCC;
using DBRH::RHPC;
using platform::Key;
using platform::modifier::command;
using rules::Dec;

// The centres A, B and C must exist before a split can name them; Z, which a test types below, is
// refused because nobody added it.
class CardRows : public Desk {
protected:
    CardRows()
        : Desk("emilia")
    {
        for (const char* centre : {"A", "B", "C"}) {
            Sheet sheet(archive(TBCR::code));
            sheet.card.start_new();
            sheet.fields().set(TBCR::CRCD, centre);
            sheet.fields().set(TBCR::CRDE, std::string("Centro ") + centre);
            EXPECT_GT(sheet.card.save(), 0);
        }
    }

    // Neither checks nor saves. The values go in through set(), so a test that wants the answer of
    // a field asks for it with typed() or field_changed().
    static void fill(OpenCard& split, std::initializer_list<std::pair<const char*, Dec>> shares)
    {
        split.start_new();
        split.logic->set(DBDR::DRCD, "SEDE");
        for (const auto& [centre, share] : shares) {
            Row& row = split.logic->rows().add();
            row.set(RHCC, centre);
            row.set(RHPC, share);
        }
    }

    // Joins the centres in row order: "AC" means that A is in row 1 and C in row 2. A row without
    // a centre adds nothing, so gaps do not show here.
    static std::string centres(const OpenCard& split)
    {
        std::string all;
        for (const Row& row : split.logic->rows())
            all += row[RHCC];
        return all;
    }
};

TEST_F(CardRows, a_split_must_give_exactly_100_and_loses_its_gaps)
{
    OpenCard split(archive(DBDR::code));
    const Dec third(3333, 2);
    // Three times 33.33 is 99.99, and a hundredth too little is enough for a refusal.
    fill(split, {{"A", third}, {"B", third}, {"C", third}});
    EXPECT_EQ(split.check(), refusal::shares_not_100);
    Rows& rows = split.logic->rows();
    // Without its centre row 2 no longer counts, and the total falls to 66.66. With 66.67 in row 3
    // it is 33.33 + 66.67 = 100.00, and after saving C comes back as row 2.
    rows[2].clear(RHCC);
    EXPECT_EQ(rows[2].typed(RHCC), 0);
    EXPECT_EQ((*split.logic)[DRTP], Dec(6666, 2));
    rows[3].set(RHPC, Dec(6667, 2));
    ASSERT_EQ(split.check(), 0);
    const Result saved = split.save();
    ASSERT_EQ(split.show(saved), 0);
    EXPECT_EQ(centres(split), "AC");
    EXPECT_EQ(rows[2][DBRH::row], 2);
    EXPECT_EQ(rows[2][DBDR::FM02::RHDE], "Centro C");
    // The code of a saved split is fixed. A copy may change it, and has to, because SEDE is still
    // taken by the first one.
    EXPECT_FALSE(split.logic->allowed(DBDR::DRCD));
    EXPECT_FALSE(split.changed_outside_form());

    split.start_copy();
    EXPECT_TRUE(split.logic->allowed(DBDR::DRCD));
    EXPECT_EQ(split.field_changed(DBDR::DRCD.id), refusal::code_taken);
    Record<DBSK::Stored> account;
    account.set(DBSK::PCCD, "99.01.001").set(DBSK::PCDE, "Affitti").set(DBSK::level, lskl::sub_account);
    ASSERT_GE(store_record(account, 0), 0);
    split.logic->set(DBDR::DRCD, "99.01.001");
    EXPECT_EQ(split.field_changed(DBDR::DRCD.id), 0);
    EXPECT_EQ((*split.logic)[DBDR::DRDE], "Affitti");
    ASSERT_GE(store_record(account.set(DBSK::PCCD, "99.01.002").set(DBSK::PCDE, "Spese di pulizia"), 0), 0);
    // In the first round the name is still "Affitti", which came from an account, so the new
    // account replaces it. The second round finds a name that was typed, and keeps it.
    for (const char* name : {"Spese di pulizia", "Pulizie della sede"}) {
        split.logic->set(DBDR::DRCD, "99.01.002");
        EXPECT_EQ(split.field_changed(DBDR::DRCD.id), 0);
        EXPECT_EQ((*split.logic)[DBDR::DRDE], name);
        split.logic->set(DBDR::DRDE, "Pulizie della sede");
    }
}

TEST_F(CardRows, extras_move_with_their_rows_and_a_copy_has_no_links)
{
    struct Lots {
        std::string names;
    };
    OpenCard split(archive(DBDR::code));
    fill(split, {{"A", 40}, {"B", 60}});
    ASSERT_EQ(split.show(split.save()), 0);
    Rows& rows = split.logic->rows();
    // Declares the field a link, which is what makes the copy below start with 0 there.
    rows.rules.links({DBRH::split});
    Row& second = rows[2];
    second.extra<Lots>().names = "L7";
    // A, B becomes C, A, B and then C, B. The reference to B stays good throughout, and the total
    // is 60 because C has no share yet.
    rows.insert(1).set(RHCC, "C");
    rows.remove(rows[2]);
    split.settle();
    EXPECT_EQ(centres(split), "CB");
    EXPECT_EQ((*split.logic)[DRTP], Dec(60));
    EXPECT_EQ(second.stored_number(), 2);
    EXPECT_NE(second[DBRH::split], 0);
    EXPECT_TRUE(split.changed_outside_form());

    split.start_copy();
    EXPECT_EQ(rows[2].extra<Lots>().names, "L7");
    // The extra came along with the copied row, but the link and the stored number did not: they
    // belong to the rows of the first card.
    EXPECT_EQ(rows[2][DBRH::split], 0);
    EXPECT_EQ(rows[2].stored_number(), 0);
}

TEST_F(CardRows, a_failure_while_writing_undoes_the_save)
{
    // Static, because a member of a local class cannot use the function's automatic variables.
    static Result answer;
    struct Writer : CardLogic {
        // The other refusal would show up in the checks below if the card had no number yet when
        // this is called.
        Result writing() override { return card->number() > 0 ? answer : Result(bad_argument); }
    };
    static constexpr ArchiveMaker makers[]
        = {{DBDR::code, []() -> std::unique_ptr<CardLogic> { return std::make_unique<Writer>(); }, nullptr}};
    install_archives(makers);
    OpenCard split(archive(DBDR::code));
    fill(split, {{"A", 100}});
    answer = refusal::invalid_value;
    EXPECT_EQ(split.save(), refusal::invalid_value);
    // The number given during the save is taken back and the key is gone, so the same card, its
    // row still in place, can be saved again.
    EXPECT_EQ(split.id(), 0);
    EXPECT_FALSE(ZRTKeyExists(DBDR::code, 2, DBDR::by_code("SEDE").bytes()));
    answer = 0;
    ASSERT_EQ(split.show(split.save()), 0);
    EXPECT_EQ(centres(split), "A");
    install_areas();
}

TEST_F(CardRows, a_locked_row_says_why_to_keys_to_pasting_and_to_removing)
{
    OpenCard split(archive(DBDR::code));
    fill(split, {{"A", 40}, {"B", 60}});
    ASSERT_GT(split.save(), 0);
    ASSERT_TRUE(open_form_from_key(DBDR::code, 2, "SEDE"));
    CardWindow& window = *open_card_window(archive(DBDR::code));
    ASSERT_TRUE(window.edit());
    window.card.logic->rows()[1].lock(refusal::code_deleted);
    window.go_to(RHCC, 1);
    platform::set_clipboard_text("C");
    const Step says_why = sees("Centro", form_error_text(refusal::code_deleted));
    // Typing and pasting are both refused with the reason; going down and up between them leaves
    // the row and comes back. The first removal leaves A alone, the second takes B, so 40 remains.
    play({type("C"), says_why, key(Key::down), key(Key::up), type("V", command), says_why, type("E", command),
        key(Key::down), type("E", command)});
    EXPECT_EQ(centres(window.card), "A");
    EXPECT_EQ((*window.card.logic)[DRTP], Dec(40));
    window.show_again();
}

TEST_F(CardRows, what_a_row_was_refused_for_goes_with_it)
{
    OpenCard split(archive(DBDR::code));
    fill(split, {{"A", 40}, {"B", 60}});
    ASSERT_GT(split.save(), 0);
    ASSERT_TRUE(open_form_from_key(DBDR::code, 2, "SEDE"));
    CardWindow& window = *open_card_window(archive(DBDR::code));
    ASSERT_TRUE(window.edit());
    // The inner lambda copies the expected value, because the step runs long after this call has
    // returned.
    const auto refused = [](bool expected) {
        return [=] {
            EXPECT_EQ(
                std::ranges::any_of(platform::front_window()->shown(), &platform::Shown::refused), expected);
        };
    };
    // Removing the refused row must take its mark away too. Row 1 was A, so B moves up, and the
    // second round types into the empty row after it.
    for (const int row : {1, 2}) {  // the last one is empty by then
        window.go_to(RHCC, row);
        play({type("Z"), key(Key::enter), refused(true), type("E", command), refused(false)});
    }
    EXPECT_EQ(centres(window.card), "B");
    window.show_again();
}

TEST_F(CardRows, the_row_that_was_meant_is_reached_though_another_comes_before_it)
{
    OpenCard split(archive(DBDR::code));
    fill(split, {{"A", 40}, {"B", 60}});
    ASSERT_GT(split.save(), 0);
    ASSERT_TRUE(open_form_from_key(DBDR::code, 2, "SEDE"));
    CardWindow& window = *open_card_window(archive(DBDR::code));
    ASSERT_TRUE(window.edit());
    Rows& rows = window.card.logic->rows();
    // Each change of a centre puts a C right below, so the row that the user is heading for moves
    // down while he leaves the field.
    rows.rules.changed(RHCC, [&rows](Row& row) {
        rows.insert(row.number() + 1).set(RHCC, "C");
        return 0;
    });
    // Looks for B when the step is played, while B is still row 2; leaving the field then makes it
    // row 3.
    const Step click_other = [] {
        const auto& shown = platform::front_window()->shown();
        const auto other = std::ranges::find(shown, std::string("B"), &platform::Shown::value);
        ASSERT_TRUE(other != shown.end()) << screen();
        click_on(*platform::front_window(), *other);
    };
    window.go_to(RHCC, 1);
    play({type("A"), click_other});
    EXPECT_EQ(centres(window.card), "ACB");
    EXPECT_EQ(rows.current()[RHCC], "B");
    // Down was pressed when B came next. The rule slips another C in between, and the cursor must
    // still arrive at B, now row 4.
    window.go_to(RHCC, 2);
    play({type("C"), key(Key::down)});
    EXPECT_EQ(centres(window.card), "ACCB");
    EXPECT_EQ(rows.current()[RHCC], "B");
    window.show_again();
}

TEST_F(CardRows, a_free_text_breaks_between_words)
{
    const std::string word(85, 'x');
    // A line holds 40 characters. The 85 are cut into 40, 40 and 5, and the last piece still has
    // room for " e". After the empty line, 35 characters and " perché" would make 42, so that word
    // goes down whole.
    const auto lines = break_into_lines(word + " e\n\n" + word.substr(50) + " perché", printed_on::invoice);
    std::vector<std::string> texts;
    for (const DescriptionLine& line : lines)
        texts.push_back(line.text);
    EXPECT_EQ(texts,
        (std::vector<std::string> {
            word.substr(45), word.substr(45), "xxxxx e", "", word.substr(50), "perché"}));
}

TEST_F(CardRows, a_free_text_that_is_looked_at_stays_as_it_is)
{
    const Description lines {{"Consegna al piano, anche di sabato, dopo", printed_on::order},
        {"le nove", printed_on::invoice}, {"", printed_on::invoice}, {"Citofono 12", printed_on::all},
        {"Scala B", printed_on::order}, {std::string(40, 'x'), printed_on::all}, {"xx", printed_on::all}};
    const std::string text = as_text(lines);
    // A line end counts as a wrap if the next word would not have fitted, and becomes a space, or
    // nothing inside a cut word such as the 42 x. "Scala B" would have fitted after "Citofono 12",
    // so that break was meant and stays.
    EXPECT_EQ(text,
        "Consegna al piano, anche di sabato, dopo le nove\n\nCitofono 12\nScala B " + std::string(42, 'x'));
    EXPECT_EQ(change_text(lines, text), lines);
    Description longer = lines;
    // The line added in the middle must not disturb the others, which keep the documents they are
    // printed on.
    longer.insert(longer.begin() + 4, {"Secondo piano", printed_on::all});
    EXPECT_EQ(change_text(lines, as_text(longer)), longer);
    Description spaced = lines;  // from the article below
    // An empty line at the very end must survive as well, though no text follows it.
    longer.push_back(spaced.emplace_back("", printed_on::invoice));
    EXPECT_EQ(change_text(spaced, as_text(longer)), longer);
}

TEST_F(CardRows, a_pasted_text_keeps_its_measures_and_names)
{
    std::optional<Description> text;
    // The signs are replaced by plain ones: × by x, ² by 2, Ł by L. The leading space is kept, and
    // separates the text from "Porta".
    platform::set_clipboard_text(" 80×210, 2 m², Łukasz");
    play({[&] { when_idle([&] { text = ask_free_description({{"Porta"}}); }); }, type("V", command),
        type("S", command)});
    EXPECT_EQ(text, (Description {{"Porta 80x210, 2 m2, Lukasz"}}));
}

TEST_F(CardRows, the_windows_of_a_row_answer_what_was_typed)
{
    std::optional<Description> lines, text;
    std::optional<Surface> surface;
    std::optional<ReceiptKey> receipt;
    // Asking returns only when its window is closed, so it waits for an idle moment and the step
    // itself ends at once; the steps after it then play in that window.
    const auto opens = [](std::function<void()> ask) -> Step { return [=] { when_idle(ask); }; };
    play({opens([&] { lines = ask_description_lines({{"Prima"}}, printed_on::of_purchases); }),
        type("Seconda"), click("Lista"), type("S", command), opens([&] {
            text = ask_free_description({{"Una"}, {"frase"}});
        }),
        type(" intera"), type("S", command), opens([&] { surface = ask_surface(); }), type("3"),
        key(Key::tab), type("2,5"), key(Key::tab), click("OK"), opens([&] { receipt = ask_receipt(); }),
        type("12"), click("Cerca")});
    // The lines were given no document of their own, and both come back with order, from
    // of_purchases.
    EXPECT_EQ(lines, (Description {{"Prima", printed_on::order}, {"Seconda", printed_on::order}}));
    EXPECT_EQ(text, (Description {{"Una"}, {"frase intera"}}));
    ASSERT_TRUE(surface && receipt);
    // 3 by 2,5 is 7.5, written as 75 with one decimal.
    EXPECT_EQ(surface->area, Dec(75, 1));
    EXPECT_EQ(receipt->number, 12);
    EXPECT_EQ(receipt->day, today());
}

}
