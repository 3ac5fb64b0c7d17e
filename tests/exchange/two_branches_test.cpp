/*
 * Lets two branches, sede1 and sede2, write, send, fetch and read over a local file server, and
 * checks that both end with the same cards. In the first test work() does each step in a child
 * process that may be killed or find the disk full; exchange_all() then runs whole rounds
 * undisturbed. In the second, sede1 goes back to an older copy of its archive and what it lost
 * must return. expect_equal() compares what contents() makes of each side: texts from which the
 * codes that may differ between branches are gone. Steps that work on an archive stand between
 * open() and shut().
 */
#include "tests/exchange/two_sides.h"

#include "database/damaged_copy.h"
#include "database/program_session.h"
#include "database/transaction.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/file_exchange.h"
#include "norvo/orders/order_verification.h"
#include "norvo/sales/lots/lot_verification.h"
#include "norvo/session/clock.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/lots.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBAC.h"
#include "records/DBAQ.h"
#include "records/DBCS.h"
#include "records/DBMX.h"
#include "records/DBOF.h"
#include "records/DBRL.h"
#include "records/DBRQ.h"
#include "records/DBRS.h"
#include "records/DBSN.h"
#include "records/TBCR.h"
#include "rules/receipt.h"
#include "tests/transfers/branches.h"
#include "tests/transfers/file_server.h"

#include <map>
#include <random>

namespace norvo {

namespace {

// On one machine, each worked on by a process of its own that may be killed.
class TwoBranches : public TwoSides {
protected:
    TwoBranches()
    {
        link_branches(server.folder);
        // Both sides get the same settings, centre and prices, so a later difference can come just
        // from what they write and exchange.
        for (const std::string side : {"sede1", "sede2"}) {
            open(side);
            change_settings([](auto status) { status.set(SYST::uses_cost_centres); });
            EXPECT_GE(store_record(Record<TBCR::Stored>().set(TBCR::CRCD, "BAR"), 0), 0);
            make_prices();
            shut();
        }
    }

    // Both had them before the exchange.
    static void make_prices()
    {
        // Lives to the end of the function, so the price list and the three cards are written
        // under this session.
        const ProgramSession not_noted(1);
        new_list(3, "Dettaglio");
        WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
        agreement.head.set(DBAC::ACCD, "GARA");
        EXPECT_GT(add_card(agreement), 0);
        WholeCard<DBCS::Stored, DBRL::Stored> discounts;
        discounts.head.set(DBCS::kind, DBCS::of_partner).set(DBCS::CScf, bar);
        EXPECT_GT(add_card(discounts), 0);
        WholeCard<DBMG::Stored, DBMX::Stored> kit;
        kit.head.set(DBMG::MGCD, "CORREDO").set(DBMG::kind, DBMG::kit);
        EXPECT_GT(add_card(kit), 0);
    }

    // ---- What its people do

    static constexpr int kinds = 9;  // of what they write

    void write_something(const std::string& side, std::mt19937& random)
    {
        // The remainders run from 0 to 8, and 8 reaches the default of write(). A case added there
        // needs a higher `kinds`, or neither this nor write_all() would come to it.
        write(static_cast<int>(random() % kinds), side, random);
    }
    void write(int kind, const std::string& side, std::mt19937& random)
    {
        // From 0 to count - 1, which fits the arrays below as an index.
        const auto of = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
        const std::string_view customer = std::array {bar, hotel, town}[static_cast<std::size_t>(of(3))];
        constexpr int day = 12;
        switch (kind) {
        case 0:
            confirmed(draft("FT", day, customer, {{"ZUC", 1 + of(3)}, {"TAZ", 1}}));
            break;
        case 1: {  // with a serial number that nobody else has
            const Document note = confirmed(draft("DT", day, customer, {{"MAC", 1}}));
            // Drawn from the whole range of the generator, so that the two sides hardly ever give
            // the same serial.
            const std::string serial = std::to_string(random());
            const RowWithLots row {1, "MAC", {{0, serial, 1, march(day)}}};
            EXPECT_GE(manage_mv2lotti(find_record(DBMV::by_document(note.number())), {&row, 1}), 0);
            break;
        }
        case 2: {  // an order, and part of its goods at once
            const auto order = confirmed_order<Selling>(customer, {{"ZUC", 5}});
            Document note = draft("DT", day, customer, {{"ZUC", 1 + of(5)}});
            // Tied to the order's first row before it is confirmed. One to five of the five pieces
            // leave, so the order may stay open or be filled, and the committed stock has to
            // follow on both sides.
            note.rows[0].set(DBRI::order, order.number()).set(DBRI::order_row, 1);
            confirmed(note);
            break;
        }
        case 3: {
            auto load = opening_stock(day, "TAZ", 1 + of(9));
            EXPECT_GT(add_card(load), 0);
            break;
        }
        case 4:  // whatever the other one changes of him meanwhile
            // One of three fields at a time: the two sides may have changed different fields of
            // the same customer, and contents() compares the three.
            change(DBCF::by_code(customer), [&](auto& party) {
                party.set(std::array {DBCF::CFte, DBCF::CFfx, DBCF::CFin}[static_cast<std::size_t>(of(3))],
                    std::to_string(random()));
            });
            break;
        case 5:
            pay_for_a_centre(10 + of(90));
            break;
        case 6:
            price_something(std::array {"MAC", "TAZ", "ZUC"}[static_cast<std::size_t>(of(3))], of(100));
            break;
        // One number gives three prices, and below 20 the article is dropped. With 10 the
        // agreement loses it while discounts get 90 and the kit 60; with 90 the discounts lose it,
        // at 10, and the kit gets 40. At most one of the three drops it at a time.
        case 7: {
            const char* const article = std::array {"MAC", "TAZ", "ZUC"}[static_cast<std::size_t>(of(3))];
            const int price = of(100);
            agree_on<DBAC::Stored>(
                find_record(DBAC::by_code("GARA")).id, DBRQ::article, article, DBRQ::sale_price, price);
            agree_on<DBCS::Stored>(
                find_record(DBCS::by_partner(bar)).id, DBRL::RLar, article, DBRL::RLpz, 100 - price);
            agree_on<DBMG::Stored>(find_record(DBMG::by_code("CORREDO")).id, DBMX::article, article,
                DBMX::price, (price + 50) % 100);
            break;
        }
        default:
            // Each side numbers its new customers by itself, so the same code may mean two people.
            // The side in the name keeps them apart.
            confirmed(draft("FT", day, new_customer(side + ' ' + std::to_string(random())), {{"ZUC", 1}}));
        }
    }

    static void price_something(std::string_view article, int price)
    {
        const auto listed = price_in_list(3, article);
        // A low price takes an existing line out of the list, so that removals are exchanged too.
        // If there is no line, the low price is stored like any other.
        if (price < 20 && listed) {
            EXPECT_GE(remove_record(listed), 0);
            return;
        }
        // Starts from the line found, so its other fields are kept and its id is written over;
        // without one, id 0 makes a new line.
        Record<DBLP::Stored> now = listed;
        now.set(DBLP::price_list, 3).set(DBLP::article, find_record(DBMG::by_code(article)).id);
        EXPECT_GE(store_record(now.set(DBLP::price, euro(price)), listed ? listed.id : 0), 0);
    }

    // Or no longer.
    template <class Head, class Row>
    static void agree_on(std::int32_t card, const TypedField<Row, std::string>& articles,
        std::string_view article, const TypedField<Row, rules::LireEuro>& prices, int price)
    {
        const Result changed = change_card<Head, Row>(card, [&](auto& agreed) {
            // Taken out first in either case, so an article has at most one row however often it
            // is agreed on.
            std::erase_if(agreed.rows, [&](const auto& row) { return row[articles] == article; });
            if (price >= 20)
                agreed.rows.emplace_back().set(articles, article).set(prices, euro(price));
            return 0;
        });
        EXPECT_TRUE(changed.ok());
    }

    static void pay_for_a_centre(const Dec& amount)
    {
        // Entry and shares are written in one transaction: a process killed between the two must
        // not leave an entry without its centre.
        Transaction transaction;
        JournalEntry entry = new_entry(DBPN::general, "GIRO", march(12));
        entry.rows = {{"31.02.005", "14.01.001", {}, amount, amount, {}}};
        EXPECT_GT(write_entry(entry), 0);
        const Allocations shares {{EntryPlace {1}, {{.centre = "BAR", .value = amount}}}};
        EXPECT_GE(manage_pn2movcentricr(entry, shares), 0);
        EXPECT_GE(transaction.commit(), 0);
    }

    // The other things are written on day 12, so this date alone picks out the till's movements.
    static constexpr int day_of_till = 5;

    // The receipt doesn't go straight into the archive: it is written out as a text file among the
    // incoming ones and read like a fetched file. So it can be read again after the copy has been
    // taken back. It has one sale and one return, each of a different article.
    void sell_at_till(const std::string& side)
    {
        open(side);
        const archinfo& receipts = *archive_to_exchange(DBSN::code);
        Card receipt(receipts);
        RecordRef<DBSN::Stored>(receipt.bytes())
            .set(DBSN::date, march(day_of_till))
            .set(DBSN::till, 1)
            .set(DBSN::number, 8);
        for (const auto kind : {rules::ReceiptRowKind::sale, rules::ReceiptRowKind::taken_back})
            RecordRef<DBRS::Stored>(receipt.add_row())
                .set(DBRS::kind, kind)
                .set(DBRS::article, kind == rules::ReceiptRowKind::sale ? "TAZ" : "ZUC")
                .set(DBRS::quantity, 1)
                .set(DBRS::value, {0, 10});
        std::string text;
        EXPECT_EQ(std_md_export(receipts, receipt, columns_of_cards(DBSN::code), text), 0);
        // The stream is a temporary and closes at the end of this statement, so the file is
        // complete when read() comes to it.
        std::ofstream(folder_of(side) + "Prova_In/700_scontrini.txt", std::ios::binary) << text;
        read(side);
        shut();
    }
    auto movements_of_till(const std::string& side)
    {
        open(side);
        // Fetched before the archive is shut, and counted afterwards.
        const auto movements = all(DBMV::by_number());
        shut();
        return std::ranges::count(
            movements, march(day_of_till), [](const auto& one) { return one[DBMV::date]; });
    }

    // The stamp must differ for each transfer, hence `moment` in it: 7 gives "100326100007". The
    // added 100000 keeps the number at six digits. The short pause keeps many broken transfers
    // from taking long.
    FileExchange exchange(const std::string& side, const std::string& folder) const
    {
        return {.server = server.session(),
            .base = side + '/',
            .marker = folder_of(side) + "in_tx.txt",
            .folder = folder,
            .stamp = "100326" + std::to_string(100000 + moment),
            .selection = 0xFF,
            .pause = std::chrono::milliseconds(1)};
    }
    void send(const std::string& side)
    {
        // First what was saved becomes files, then these go out, and what the upload reports
        // decides what is put away. Broken off in between, the files are still in the folder for
        // the next send.
        export_saved_cards();
        std::string folder;
        ASSERT_EQ(outgoing_folder(folder), 0);
        put_sent_files_away(folder, cli_ftp_upload(exchange(side, folder)));
    }
    void fetch(const std::string& side) const
    {
        // Leaves the files in the incoming folder; nothing is read into the archive before
        // join_and_read().
        cli_ftp_download(exchange(side, folder_of(side) + "Prova_In/"));
    }
    void join_and_read(const std::string& side) const
    {
        ignore(join_fetched_files(folder_of(side) + "Prova_In/"), "the next time");
        read(side);
    }

    // One of these things, in a process that may not live to its end.
    void work(const std::string& side, std::mt19937& random)
    {
        const unsigned seed = random();
        // Counted here and not in the child, whose memory goes with it: the next transfer would
        // get the same stamp again. The seed is drawn here as well, so the parent's sequence
        // doesn't depend on what the child does.
        ++moment;
        const pid_t process = fork();
        if (process == 0) {
            std::mt19937 own(seed);
            open(side);
            // One process in five finds the disk full, after 0, 1 or 2 as the generator says. It
            // stays so until the process ends.
            const std::optional<FullDisk> disk
                = own() % 5 == 0 ? std::optional<FullDisk>(std::in_place, own() % 3) : std::nullopt;
            // Sending, fetching and reading get one chance in five each, writing the other two.
            switch (own() % 5) {
            case 0:
                send(side);
                break;
            case 1:
                fetch(side);
                break;
            case 2:
                join_and_read(side);
                break;
            default:
                write_something(side, own);
            }
            shut();
            // Leaves at once, without the destructors and exit handlers copied from the parent,
            // which still needs the server and the folders. A failed check in here reaches the
            // parent just as this status.
            _exit(testing::Test::HasFailure());
        }
        // One process in three is killed, after up to 399 milliseconds. It may have ended by then;
        // its number stays reserved until waitpid, so the signal can't hit another process.
        if (random() % 3 == 0) {
            std::this_thread::sleep_for(std::chrono::milliseconds(random() % 400));
            kill(process, SIGKILL);
        }
        int status = 0;
        waitpid(process, &status, 0);
        // A killed process hasn't exited in this sense and is no failure. The seed tells which
        // choices the child had made.
        EXPECT_FALSE(WIFEXITED(status) && WEXITSTATUS(status) != 0) << seed;
    }

    // ---- What it has: each card as text, with how often it is there; the stock, the balances

    std::map<std::string, int> contents(const std::string& side)
    {
        open(side);
        std::map<std::string, int> all;
        for (const ExchangedArchive& one : exchanged_archives) {
            const archinfo* const archive = one.code == id("DBLO") ? nullptr : getnamedarchinfo(one.code);
            // Sales lots come along with the cards, through the option given to the export below,
            // and the archive DBLO is not walked by itself.
            if (!archive || one.code == DBSN::code)  // they stay where their till is
                continue;
            const IEMType type = columns_of_cards(one.code);
            std::vector<std::byte> head(static_cast<std::size_t>(archive->record_length));
            database::Walk walk(one.code, 1);
            while (const std::int32_t number = walk.next(head)) {
                Card card(*archive);
                EXPECT_EQ(DBXReadFiles(card, number), 0);
                if (one.code == DBDF::code)  // the customer's card may have been another one there
                    RecordRef<DBDF::Stored>(card.bytes()).set(DBDF::party_as_on_card, false);
                if (one.code == DBOR::code)
                    RecordRef<DBOR::Stored>(card.bytes()).set(DBOR::party_as_on_card, false);
                if (one.code == DBOF::code)
                    RecordRef<DBOF::Stored>(card.bytes()).set(DBOF::party_as_on_card, false);
                if (one.code == DBAQ::code)
                    RecordRef<DBAQ::Stored>(card.bytes()).set(DBAQ::party_as_on_card, false);
                // The archive's code goes in front, so that cards of different archives can't pass
                // for one another.
                std::string text = code_text(one.code) + '\n';
                EXPECT_EQ(std_md_export(*archive, card, type, text, {.lots = true}), 0);
                // The shares of the centres are added to the entry they belong to, so a share lost
                // on the way makes the texts differ.
                if (one.code == DBPN::code)
                    for (const auto& share : scan(DBRB::by_entry(number)))
                        text += share[DBRB::centre] + ' ' + share[DBRB::amount].text();
                // Counted and not just noted: a card that has arrived twice shows as 2.
                ++all[text];
            }
        }
        for (const std::string article : {"MAC", "TAZ", "ZUC"}) {
            const auto stored = find_record(DBMG::by_code(article));
            // Stock and commitments are compared beside the cards, since equal cards with wrongly
            // kept totals would otherwise go unseen.
            ++all[article + ' ' + on_hand(article).text() + ' ' + stored[DBMG::committed].text()];
            ++all["costs " + article + ' ' + price_in_list(3, article)[DBLP::price].euro.at(2).text()];
            for (const auto& agreed : scan(DBRQ::by_article(article)))
                ++all["agreed " + article + ' ' + agreed[DBRQ::sale_price].euro.at(2).text()];
        }
        for (const auto& discounted : scan(DBRL::by_head()))
            ++all["discounted " + discounted[DBRL::RLar] + ' ' + discounted[DBRL::RLpz].euro.at(2).text()];
        for (const auto& part : scan(DBMX::by_head()))
            ++all["part " + part[DBMX::article] + ' ' + part[DBMX::price].euro.at(2).text()];
        std::map<std::string, std::string> names;  // the same customer may have another code there
        for (const auto& party : scan(DBCF::by_code())) {
            names[party[DBCF::CFCD]] = party[DBCF::CFDE];
            ++all[party[DBCF::CFDE] + ' ' + party[DBCF::CFte] + ' ' + party[DBCF::CFfx] + ' '
                + party[DBCF::CFin] + ' ' + party[DBCF::CFf1].euro.text()];
        }
        EXPECT_EQ(log_of(side), "");
        // Each side must also agree with itself: the checks of stock, orders and lots have to find
        // nothing, and the log has to be empty.
        EXPECT_EQ(verifica_giacenze({}), 0) << side;
        EXPECT_EQ(verifica_ordini({}), 0) << side;
        EXPECT_EQ(verifica_lotti({}), 0) << side;
        shut();
        return with_names(all, names);
    }

    static std::map<std::string, int> with_names(
        const std::map<std::string, int>& all, const std::map<std::string, std::string>& names)
    {
        std::map<std::string, int> named;
        for (const auto& [whole, count] : all) {
            std::string text = whole;
            // A code is replaced where it follows a tab, at the beginning of a field, and not in
            // the middle of other text.
            for (const auto& [code, name] : names)
                for (std::size_t at = 0; (at = text.find('\t' + code, at)) != text.npos; ++at)
                    text.replace(at + 1, code.size(), name);
            // Added and not assigned, since two texts that differed in the code alone become one
            // here.
            named[text] += count;
        }
        return named;
    }

    void exchange_all(int rounds)
    {
        // One round isn't enough: sede1 fetches before sede2 has sent, so what sede2 sends in the
        // first round reaches sede1 in the second. Further rounds finish what a broken transfer
        // had left.
        for (int round = 0; round < rounds; ++round)
            for (const std::string side : {"sede1", "sede2"}) {
                ++moment;
                open(side);
                // A process killed between draft and confirmation leaves a draft behind; confirmed
                // here, it goes out with the rest.
                confirm_drafts();
                send(side);
                fetch(side);
                join_and_read(side);
                shut();
            }
    }

    void expect_equal()
    {
        const auto first = contents("sede1");
        const auto second = contents("sede2");
        EXPECT_GT(first.size(), 15);  // nine of them are stock, prices and balances
        for (const auto& [text, count] : first)
            EXPECT_TRUE(second.contains(text) && second.at(text) == count)
                << count << " at sede1 alone: " << text;
        // Presence suffices in this direction, as the counts of the texts they share were compared
        // above.
        for (const auto& [text, count] : second)
            EXPECT_TRUE(first.contains(text)) << count << " at sede2 alone: " << text;
    }

    const FileServer server {FileServer::Kind::ftp, 5};
    // It goes up before a transfer and is not reset within a test.
    int moment = 0;  // of a transfer; no two have the same
};

}

TEST_F(TwoBranches, have_every_card_once_whatever_breaks_on_the_way)
{
    // With --gtest_shuffle it goes otherwise each time.
    std::mt19937 random(static_cast<unsigned>(20260310 + testing::UnitTest::GetInstance()->random_seed()));
    const std::string sides[] = {"sede1", "sede2"};
    // Sixty steps, each on a side drawn at random; after them nothing is killed any more, and
    // three full rounds must make up for what was broken off.
    for (int step = 0; step < 60; ++step)
        work(sides[random() % 2], random);
    exchange_all(3);
    expect_equal();
    open("sede1");
}

// What it had written since comes back from the other side, also when it goes on writing before that.
TEST_F(TwoBranches, are_equal_again_after_one_has_taken_back_a_copy)
{
    // Switched on before the receipt is read, so that it moves stock and leaves movements to be
    // counted.
    turn(program_option::receipts_move_goods, true);
    std::mt19937 random(static_cast<unsigned>(20260311 + testing::UnitTest::GetInstance()->random_seed()));
    // Each kind once, so that nothing depends on which kinds chance would have picked.
    const auto write_all = [&](const std::string& side) {
        open(side);
        for (int kind = 0; kind < kinds; ++kind)
            write(kind, side, random);
        shut();
    };
    write_all("sede1");
    write_all("sede2");
    exchange_all(2);
    write_all("sede1");  // they leave after the copy
    // Marked while the archive is open and before it is copied, so the copy already knows these
    // cards as waiting to leave.
    open("sede1");
    mark_saved_cards();
    shut();
    // Copied while shut. The time returned is what later separates what the copy holds from what
    // came after it.
    const Kt2DateTime copied = copy_archive("sede1");
    // After the copy, so that taking it back loses the receipt and its movements as well.
    sell_at_till("sede1");
    write_all("sede1");
    write_all("sede2");
    exchange_all(2);
    write_all("sede1");  // nobody has these yet

    take_back_copy("sede1");
    // Both steps come before the archive is opened again: it is noted as taken back, and the files
    // fetched since the copy are put up for reading once more.
    ASSERT_EQ(database::note_taken_back(folder_of("sede1") + "Prova.SOLV", copied), 0);
    ASSERT_EQ(read_again_since(folder_of("sede1") + "Prova_In/", copied), 0);
    open("sede1");
    // Written before the first exchange, while sede1 doesn't know yet what it had written after
    // the copy. Numbers may be given out a second time here, and the cards of both times must
    // survive.
    for (const int kind : {1, 2, 3, 4, 5})
        write(kind, "sede1", random);
    new_customer("Bar Nord");
    shut();
    exchange_all(4);
    expect_equal();
    for (const char* side : {"sede1", "sede2"})
        EXPECT_EQ(movements_of_till(side), 2) << side;
    turn(program_option::receipts_move_goods, false);

    open("sede1");
    // A new invoice must get a number that none of those come back already has; type, suffix and
    // number together are found once.
    const Document next = confirmed(draft("FT", 12, bar, {{"ZUC", 1}}));
    const auto invoices = all(DBDF::by_internal_number());
    EXPECT_EQ(std::ranges::count_if(invoices,
                  [&](const auto& one) {
                      return one[DBDF::type] == "FT" && one[DBDF::suffix] == next.head[DBDF::suffix]
                          && one[DBDF::number] == next.head[DBDF::number];
                  }),
        1);
}

}
