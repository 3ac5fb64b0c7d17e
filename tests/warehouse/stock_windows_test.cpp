// What the windows of articles and movements do with keys and settings that no story can reach.
#include "database/records.h"
#include "norvo/cards/opening.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/session/status.h"
#include "records/DBLO.h"
#include "rules/stock.h"
#include "tests/norvo/desk_fixture.h"

namespace norvo {

using platform::Key;
using platform::modifier::command;

// Drives the windows by keystrokes on the stockroom data. conf_pgm is global and outlives a test,
// so its value is kept before the constructor body runs and put back at the end; otherwise a
// change made in one test would reach the next.
class StockWindows : public Desk {
protected:
    StockWindows()
        : Desk("stockroom")
    {
        EXPECT_GE(read_status(), 0);
    }
    ~StockWindows() override { conf_pgm = configured_before; }

    const decltype(conf_pgm) configured_before = conf_pgm;
};

TEST_F(StockWindows, a_row_takes_the_alternative_that_is_chosen_and_the_price_that_a_key_asks_for)
{
    turn(program_option::offers_alternatives, true);
    change(DBMG::by_code("TAZ"), [](auto& article) {
        article.set(DBMG::alternative_code, "MAC");
        article[DBMG::supplier[0]].set(DBMG::Supplier::price, rules::in_both(7));
    });
    change(DBMG::by_code("CAF"), [](auto& deleted) {  // its orders still need it
        deleted.set(DBMG::alternative_code, "MAC").set(any_card::deleted);
    });
    ASSERT_TRUE(open_and_stack_arch(archive(DBMV::code)));
    // Two pieces cost 45,00 at first and 14,00 after the last key, twice the 7 set on TAZ, so the
    // row has the alternative and not the MAC that was typed.
    play({type("N", command), type("2", command), type("01/01/2026"), key(Key::enter), type("VEN"),
        key(Key::enter), key(Key::enter), key(Key::enter), type("MAC"), key(Key::enter), key(Key::down),
        key(Key::down), key(Key::enter), type("2"), key(Key::enter), sees("Totale", "45,00"),
        type("$", command), sees("Totale", "14,00")});
}

TEST_F(StockWindows, a_row_takes_150_serial_numbers_one_piece_each)
{
    constexpr int pieces = 150;
    company_status().set(SYST::lots_in_documents, SYST::serial_numbers).set(SYST::uses_barcodes);
    ASSERT_GE(ZRTWrite_Systatus(zrt_udp.status), 0);
    ASSERT_TRUE(open_and_stack_arch(archive(DBMV::code)));
    // The steps are gathered in a vector because their number depends on pieces: a serial number
    // takes two, its text and Enter, so 150 of them add 300.
    std::vector<Step> steps {type("N", command), type("01/01/2026"), key(Key::enter), type("ACQ"),
        key(Key::enter), key(Key::enter), key(Key::enter), type("CAF"), key(Key::enter), key(Key::up),
        key(Key::enter), type(std::to_string(pieces)), key(Key::enter), press("Lotti…")};
    for (int n = 1; n <= pieces; ++n)
        steps.insert(steps.end(), {type("S" + std::to_string(n)), key(Key::enter)});
    steps.insert(steps.end(), {sees("Da assegnare", "0"), type("S", command), type("S", command)});
    play(steps);
    // S150 is the last one typed; 1 on hand shows that the rows went on to the end and that the
    // pieces were not put under one number.
    EXPECT_EQ(find_record(DBLO::by_article("CAF", "S150"))[DBLO::on_hand], rules::Dec(1));
}

TEST_F(StockWindows, the_consolidated_stock_is_forgotten_only_when_that_is_confirmed)
{
    constexpr auto consolidated = rules::consolidated_stock(rules::StockYear::current);
    // Reads the card anew at each call, so it tells what is stored and not what the window shows.
    const auto kept = [&] { return giacenza(find_record(DBMG::by_code("MAC"))[consolidated]); };
    change(DBMG::by_code("MAC"), [&](auto& article) { article[consolidated].set(DBMG::Stock::initial, 5); });
    ASSERT_TRUE(open_form_from_key(DBMG::code, 1, "MAC"));
    // This run ends with a save as well, so the 5 has to survive in a card that was stored again.
    play({press("Modifica"), type("/", command), press("Annulla"), type("x"), type("S", command)});
    EXPECT_EQ(kept().text(), "5");
    play({press("Modifica"), type("/", command), press("Azzera"), type("S", command)});
    EXPECT_EQ(kept().sign(), 0);
}

}
