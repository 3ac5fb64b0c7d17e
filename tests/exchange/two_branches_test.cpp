#include "tests/exchange/cards_fixture.h"

#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/file_exchange.h"
#include "norvo/exchange/out_file.h"
#include "norvo/session/process_mode.h"
#include "norvo/trade/lots.h"
#include "records/TBCC.h"
#include "records/TBRV.h"
#include "records/TBTD.h"
#include "tests/transfers/branches.h"
#include "tests/transfers/file_server.h"

#include <map>
#include <random>

namespace norvo {

namespace {

// Two copies of one archive on one machine, each worked on by a process of its own that may be killed.
class TwoBranches : public SavedCards {
protected:
    TwoBranches()
    {
        change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::has_lots, true); });
        Record<TBRV::Stored> second = find_record(TBRV::by_code(register_of_sales()));
        second.set(TBRV::RVCD, "W2").set(TBRV::RVDE, "Vendite, seconda sede").set(any_card::number, 0);
        EXPECT_GE(store_record(second, 0), 0);
        change_settings(
            [](auto status) { status.set(SYST::exports_new_cards).set(SYST::posts_to_accounts); });
        shut();
        for (const std::string side : {"sede1", "sede2"}) {
            std::filesystem::create_directories(folder_of(side) + "Prova_In");
            std::filesystem::copy_file(scratch / "Prova.SOLV", folder_of(side) + "Prova.SOLV");
        }
        link_branches(server.folder);
        // Each has document series and VAT registers of its own.
        open("sede2");
        change(TBTD::by_code("FT"), [](auto& type) { type.set(TBTD::TDsu, "B"); });
        change(TBTD::by_code("DT"), [](auto& type) { type.set(TBTD::TDsu, "B"); });
        change(
            TBCC::by_code(reason_of_invoices()), [](auto& reason) { reason.set(TBCC::vat_register, "W2"); });
        shut();
    }

    static std::string reason_of_invoices() { return find_record(TBTD::by_code("FT"))[TBTD::TDCC]; }
    static std::string register_of_sales()
    {
        return find_record(TBCC::by_code(reason_of_invoices()))[TBCC::vat_register];
    }

    std::string folder_of(const std::string& side) const { return (scratch / side.c_str()) + '/'; }

    void open(const std::string& side)
    {
        zrt_udp.company_file = folder_of(side) + "Prova.SOLV";
        zrt_udp.archive_name = "Prova";
        EXPECT_EQ(ZRTServerLoadCompanyEx(zrt_udp.company_file, 0, 0, 0), 0);
        EXPECT_GT(ZRTInternalLogin(0), 0);
        EXPECT_EQ(open_registry(), 0);
        open_company();
        zrt_udp.warehouse = get_magaref_from_code("01");
        EXPECT_GE(ZRTClientSetREF(zrt_udp.warehouse), 0);
        set_company_open(true);
    }
    static void shut()
    {
        stop_auto_import();
        set_company_open(false);
        close_registry();
        ignore(ZRTLogout(), "closing");
        ZRTServerUnloadCompany(0, 0);
    }

    // ---- What its people do

    void write_something(const std::string& side, std::mt19937& random)
    {
        const auto of = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
        const std::string_view customer = std::array {bar, hotel, town}[static_cast<std::size_t>(of(3))];
        constexpr int day = 12;
        switch (of(5)) {
        case 0:
            confirmed(draft("FT", day, customer, {{"ZUC", 1 + of(3)}, {"TAZ", 1}}));
            break;
        case 1: {  // with a serial number that nobody else has
            const Document note = confirmed(draft("DT", day, customer, {{"MAC", 1}}));
            const std::string serial = std::to_string(random());
            const RowWithLots row {1, "MAC", {{0, serial, 1, march(day)}}};
            EXPECT_GE(manage_mv2lotti(find_record(DBMV::by_document(note.number())), {&row, 1}), 0);
            break;
        }
        case 2: {  // an order, and part of its goods at once
            const auto order = confirmed_order<Selling>(customer, {{"ZUC", 5}});
            Document note = draft("DT", day, customer, {{"ZUC", 1 + of(5)}});
            note.rows[0].set(DBRI::order, order.number()).set(DBRI::order_row, 1);
            confirmed(note);
            break;
        }
        case 3: {
            WholeCard<DBMV::Stored, DBRM::Stored> load;
            load.head.set(DBMV::date, march(day)).set(DBMV::causal, "INIZ");
            load.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
            load.rows.emplace_back()
                .set(DBRM::article, "TAZ")
                .set(DBRM::article_id, find_record(DBMG::by_code("TAZ")).id)
                .set(DBRM::quantity, rules::RowQuantity(1 + of(9)))
                .set(DBRM::fiscal_quantity, 1);
            EXPECT_GT(add_card(load), 0);
            break;
        }
        default:  // each looks after its own customers
            change(DBCF::by_code(side == "sede1" ? bar : hotel),
                [&](auto& party) { party.set(DBCF::CFte, std::to_string(random())); });
        }
    }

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
        export_saved_cards();
        std::string folder;
        ASSERT_EQ(outgoing_folder(folder), 0);
        put_sent_files_away(folder, cli_ftp_upload(exchange(side, folder)));
    }
    void fetch(const std::string& side) const
    {
        cli_ftp_download(exchange(side, folder_of(side) + "Prova_In/"));
    }
    void read(const std::string& side) const
    {
        const std::string folder = folder_of(side) + "Prova_In/";
        ignore(join_fetched_files(folder), "the next time");
        while (do_auto_import(folder)) { }
    }

    // One of these things, in a process that may not live to its end.
    void work(const std::string& side, std::mt19937& random)
    {
        const unsigned seed = random();
        ++moment;
        const pid_t process = fork();
        if (process == 0) {
            std::mt19937 own(seed);
            open(side);
            const std::optional<FullDisk> disk
                = own() % 5 == 0 ? std::optional<FullDisk>(std::in_place, own() % 3) : std::nullopt;
            switch (own() % 5) {
            case 0:
                send(side);
                break;
            case 1:
                fetch(side);
                break;
            case 2:
                read(side);
                break;
            default:
                write_something(side, own);
            }
            shut();
            _exit(testing::Test::HasFailure());
        }
        if (random() % 3 == 0) {
            std::this_thread::sleep_for(std::chrono::milliseconds(random() % 400));
            kill(process, SIGKILL);
        }
        int status = 0;
        waitpid(process, &status, 0);
        EXPECT_FALSE(WIFEXITED(status) && WEXITSTATUS(status) != 0) << seed;
    }

    // Who was interrupted comes back to his drafts.
    static void confirm_drafts()
    {
        for (const auto& head : all(DBOR::by_internal_number()))
            if (!head[DBOR::confirmed]) {
                EXPECT_EQ(confirm_order<Selling>(head[DBOR::internal_number]), 0);
            }
        for (const auto& head : all(DBDF::by_internal_number()))
            if (Document document; !head[DBDF::confirmed]) {
                EXPECT_EQ(read_card(head[DBDF::internal_number], document), 0);
                EXPECT_EQ(confirm(document), newly_confirmed);
            }
    }

    // ---- What it has: each card as text, with how often it is there; the stock, the balances

    std::map<std::string, int> contents(const std::string& side)
    {
        open(side);
        std::map<std::string, int> all;
        for (const ExchangedArchive& one : exchanged_archives) {
            const archinfo* const archive = one.code == id("DBLO") ? nullptr : getnamedarchinfo(one.code);
            if (!archive)
                continue;
            const IEMType type = columns_of_cards(one.code);
            std::vector<std::byte> head(static_cast<std::size_t>(archive->record_length));
            database::Walk walk(one.code, 1);
            while (const std::int32_t number = walk.next(head)) {
                Card card(*archive);
                EXPECT_EQ(DBXReadFiles(card, number), 0);
                std::string text = code_text(one.code) + '\n';
                EXPECT_EQ(std_md_export(*archive, card, type, text, {.lots = true}), 0);
                ++all[text];
            }
        }
        for (const std::string article : {"MAC", "TAZ", "ZUC"}) {
            const auto stored = find_record(DBMG::by_code(article));
            ++all[article + ' ' + on_hand(article).text() + ' ' + stored[DBMG::committed].text()];
        }
        for (const std::string_view party : {bar, hotel, town}) {
            const auto stored = find_record(DBCF::by_code(party));
            ++all[std::string(party) + ' ' + stored[DBCF::CFte] + ' ' + stored[DBCF::CFf1].euro.text()];
        }
        EXPECT_EQ(log_of(side), "");
        shut();
        return all;
    }
    std::string log_of(const std::string& side) const
    {
        std::string all;
        for (const auto& entry : std::filesystem::directory_iterator(folder_of(side) + "Prova_In"))
            if (entry.path().extension() == ".err")
                all += contents_of(entry.path());
        return all;
    }

    const FileServer server {FileServer::Kind::ftp, 5};
    int moment = 0;  // of a transfer; no two have the same
};

}

TEST_F(TwoBranches, have_every_card_once_whatever_breaks_on_the_way)
{
    // With --gtest_shuffle it goes otherwise each time.
    std::mt19937 random(static_cast<unsigned>(20260310 + testing::UnitTest::GetInstance()->random_seed()));
    const std::string sides[] = {"sede1", "sede2"};
    for (int step = 0; step < 60; ++step)
        work(sides[random() % 2], random);
    for (int round = 0; round < 3; ++round)
        for (const std::string& side : sides) {
            ++moment;
            open(side);
            confirm_drafts();
            send(side);
            fetch(side);
            read(side);
            shut();
        }
    const auto first = contents("sede1");
    const auto second = contents("sede2");
    EXPECT_GT(first.size(), 12);  // six of them are stock and balances
    for (const auto& [text, count] : first)
        EXPECT_TRUE(second.contains(text) && second.at(text) == count)
            << count << " at sede1 alone: " << text;
    for (const auto& [text, count] : second)
        EXPECT_TRUE(first.contains(text)) << count << " at sede2 alone: " << text;
    open("sede1");
}

}
