/*
 * Runs the supplier's service against a local server: lists and stock files, the stock of single
 * articles, the check of a whole order, and the sending of orders. The fixture starts the server,
 * stores link settings that point to it and prepares two articles; a test then lays down an answer
 * or a fault and looks at the result, the files and the request that arrived. Settings changed in
 * a test must be stored with keep_link_settings before the call, since the service doesn't get
 * them as an argument.
 */
#include "common/errors-warehouse.h"
#include "common/supplier-service.h"
#include "norvo/orders/prints/supplier_stock_print.h"
#include "norvo/partners/supplier/order_request.h"
#include "norvo/partners/supplier/service.h"
#include "tests/partners/partner_orders.h"
#include "tests/partners/supplier_server.h"
#include "tests/prints/printed.h"

namespace norvo {
namespace {

using supplier::Channel;
using supplier::ServiceFile;

TEST(SupplierStock, is_read_from_what_the_service_answers)
{
    // A null pointer means that no stock may be read at all, which isn't the same as a stock of
    // zero: a lone word gives 0,00 twice, an empty answer gives nothing. Comma and point both part
    // the decimals, and a fourth field or a second line is ignored. Markup is turned down even
    // where numbers follow it.
    const struct {
        const char* reply;
        const char* available;
        const char* expected;
    } cases[] = {
        {"A1\t12,5\t3", "12,50", "3,00"},
        {"A1\t12.5\t-3\tbasta\r\nA2\t1\t1", "12,50", "-3,00"},
        {"A1\t7", "7,00", "0,00"},
        {"esaurito", "0,00", "0,00"},
        {"", nullptr, nullptr},
        {"\r\n", nullptr, nullptr},
        {"A1\tdodici\t3", nullptr, nullptr},
        {" <html>\t1\t2", nullptr, nullptr},
    };
    for (const auto& c : cases) {
        const auto stock = supplier::read_stock(c.reply, 2);
        ASSERT_EQ(stock.has_value(), c.available != nullptr) << c.reply;
        if (stock) {
            EXPECT_EQ(stock->available.text(), c.available) << c.reply;
            EXPECT_EQ(stock->expected.text(), c.expected) << c.reply;
        }
    }
}

class SupplierService : public PartnerOrders {
protected:
    // The configuration folder is moved to the scratch folder before the settings are stored. The
    // supplier's place counts from 1, so "2" goes with supplier[1], where TAZ gets the code T-2.
    SupplierService()
    {
        setenv("XDG_CONFIG_HOME", scratch.folder.c_str(), 1);
        settings = fill_default_datixqvl();
        server.agree(settings);
        settings.set(LinkSettings::model_article, "MAC");
        settings.set(LinkSettings::supplier_place, "2");
        EXPECT_GE(keep_link_settings(settings), 0);
        change(DBMG::by_code("TAZ"), [](auto& card) {
            card.set(DBMG::unit, "PZ").set(DBMG::second_unit, "SC").set(DBMG::conversion, 12);
            card.set(DBMG::sale_price, rules::LireEuro {"1234,5"_d, "0,64"_d});
            card[DBMG::supplier[1]].set(DBMG::Supplier::own_code, "T-2");
        });
        change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::agent, "AG1"); });
    }
    // The defaults are stored while the variable still points to the scratch folder; the other way
    // round they would go to the user's own configuration.
    ~SupplierService() override
    {
        EXPECT_GE(keep_link_settings(fill_default_datixqvl()), 0);
        unsetenv("XDG_CONFIG_HOME");
    }

    // The 2 boxes of TAZ are 24 pieces, set by hand as the fiscal quantity. The signs in the
    // description have a meaning in web requests and must arrive unchanged. The text goes between
    // the two articles, as a row that is no article.
    OrderOf<Buying> two_boxes_and_a_mill()
    {
        return confirmed_order<Buying>(wholesaler, {{"TAZ", 2}, {"MAC", 3}}, [&](auto& typed) {
            typed.rows[0].set(DBRA::unit, "SC").set(DBRA::description, "Tazze & piattini 100% #3+è");
            typed.rows[0].set(DBRA::fiscal_quantity, 24);
            typed.head.set(DBAQ::remarks, "Suonare").set(DBAQ::destination, bar);
            typed.head.set(DBAQ::destination_name, "Bar Aurora").set(DBAQ::invoiced_name, "Noi");
            describe<Buying>(typed, 1, "Per l'apertura");
        });
    }

    SupplierServer server;
    LinkSettings settings;
    Unattended nobody;
};

// ---- Files

TEST_F(SupplierService, gives_its_files_under_a_line_that_names_them)
{
    server.has("INDEX", "one\ntwo\n");
    server.has("STOCK", "few\r\nmany\r\n");
    server.has("BACKORDER", "late");
    const std::string us = "&zip=NO&silent=YES&store=YES&cocl=123456&sec=segreto";
    // The mark in front takes over the line end of the content: a plain one for INDEX, both
    // characters for STOCK, and none for BACKORDER, where the text follows at once. Changes and
    // catalogue ask for the same object and differ only in the date they send.
    const struct {
        ServiceFile wanted;
        std::string name, content, request;
    } cases[] = {
        {ServiceFile::changes, "UPD_List123456_09-03-2026.txt", "QVGT\none\ntwo\n",
            "/jde_interop/downldman.asp?format=ASCII&object=INDEX" + us + "&data=09/03/26"},
        {ServiceFile::catalogue, "List123456_09-03-2026.txt", "QVGT\none\ntwo\n",
            "/jde_interop/downldman.asp?format=ASCII&object=INDEX" + us + "&data=01/01/1999"},
        {ServiceFile::stock, "disp123456_09-03-2026.txt", "QVDS\r\nfew\r\nmany\r\n",
            "/jde_interop/downldman.asp?format=ASCII&object=STOCK" + us},
        {ServiceFile::back_orders, "back123456_09-03-2026.txt", "QVGTlate",
            "/jde_interop/download_backorder.asp?Object=BACKORDER&cocl=123456&sec=QZMV"},
    };
    for (const auto& c : cases) {
        FileSpec file;
        ASSERT_EQ(supplier::do_quarvel(c.wanted, Channel::http, march(9), file), 0) << c.name;
        EXPECT_EQ(file, scratch / "Prova_In/QuarVel/" + c.name);
        EXPECT_EQ(contents_of(file), c.content);
        EXPECT_EQ(server.last_request(), c.request + "\n");
        // The file must be only in the folder for incoming files, with no copy left in the program
        // folder.
        EXPECT_FALSE(std::filesystem::exists(program_folder() + "/" + c.name));
    }
}

TEST_F(SupplierService, gives_its_files_by_ftp_too)
{
    const FileServer ftp;
    // By FTP the file already has its final name in the agreed folder. Its line ends are single
    // carriage returns, and the mark follows them too.
    write_text(ftp.folder / "noi/disp123456_09-03-2026.txt", "few\r");
    settings.set(LinkSettings::ftp_host, ftp.host);
    settings.set(LinkSettings::ftp_user, "norvo");
    settings.set(LinkSettings::ftp_password, "segreta");
    settings.set(LinkSettings::ftp_folder, "noi/");
    ASSERT_GE(keep_link_settings(settings), 0);
    FileSpec file;
    ASSERT_EQ(supplier::do_quarvel(ServiceFile::stock, Channel::ftp, march(9), file), 0);
    EXPECT_EQ(contents_of(file), "QVDS\rfew\r");
    // The name contains the day, so for 10 March another file is asked for, which isn't there.
    EXPECT_EQ(supplier::do_quarvel(ServiceFile::stock, Channel::ftp, march(10), file), file_error::not_found);
}

TEST_F(SupplierService, leaves_no_file_when_it_fails)
{
    const struct {
        const char* mood;
        std::int32_t result;
        const char* said;
    } cases[] = {
        {"", file_error::not_found, "Non ci sono aggiornamenti nella data indicata."},
        {"error", transfer_error::refused, "error = -5003 - Il server non lo permette."},
        {"cut", transfer_error::broken_off, "error = -5004 - Il collegamento si è interrotto"},
    };
    // In the first round INDEX doesn't exist yet, which gives the "not found". It is laid down at
    // the end of the round, so later ones can fail only because of the mood.
    for (const auto& c : cases) {
        server.is(c.mood);
        FileSpec file;
        const Result result = supplier::do_quarvel(ServiceFile::changes, Channel::http, march(9), file);
        EXPECT_EQ(result, c.result) << c.mood;
        EXPECT_TRUE(supplier::failure_of_fetching(result).starts_with(c.said)) << c.mood;
        EXPECT_FALSE(std::filesystem::exists(scratch / "Prova_In/QuarVel/UPD_List123456_09-03-2026.txt"));
        server.has("INDEX", "one\ntwo\n");
    }
    // Over HTTP the same request is possible; for FTP no host was stored, so it ends before any
    // connection.
    FileSpec file;
    const Result result = supplier::do_quarvel(ServiceFile::changes, Channel::ftp, march(9), file);
    EXPECT_EQ(result, refusal::supplier_service_missing) << "no such server is agreed";
    EXPECT_EQ(
        supplier::failure_of_fetching(result), "error = -2314 - Mancano i dati del servizio del fornitore.");
}

// ---- Single articles

TEST_F(SupplierService, says_what_it_has_of_each_article)
{
    server.has("articles/TAZ", "TAZ\t30\t6\r\n");
    server.has("articles/50% A+B?", "x\t0,5\t0");
    std::vector<std::optional<SupplierStock>> answers;
    // One unknown article sets the result, but the others still get their answers, in the order of
    // the question. The last code has signs that must be escaped to reach the right file.
    EXPECT_EQ(supplier::ask_stock({"TAZ", "NO", "50% A+B?"}, answers), refusal::not_known_to_service);
    ASSERT_EQ(answers.size(), 3);
    EXPECT_EQ(answers[0]->available, 30);
    EXPECT_EQ(answers[0]->expected, 6);
    EXPECT_FALSE(answers[1]);
    EXPECT_EQ(answers[2]->available, "0,5"_d);

    server.is("nothing");
    // An unreadable answer also empties the list of the earlier call, so that old stock can't be
    // taken for new.
    EXPECT_EQ(supplier::ask_stock({"TAZ"}, answers), refusal::service_unintelligible);
    EXPECT_FALSE(answers[0]);

    settings.set(LinkSettings::availability_path, "");
    // Without a path for the stock the service counts as not agreed, although the host is still
    // set.
    ASSERT_GE(keep_link_settings(settings), 0);
    EXPECT_FALSE(has_supplier_service());
    EXPECT_EQ(supplier::ask_stock({"TAZ"}, answers), refusal::supplier_service_missing);
}

TEST_F(SupplierService, tells_of_a_whole_order_what_is_there)
{
    const OrderOf<Buying> order = two_boxes_and_a_mill();
    server.has("articles/TAZ", "TAZ\t23\t6");
    server.has("articles/MAC", "MAC\t3\t0");
    {
        const Printed printed;
        stampa_disp_quarvel(order);
        // The order is compared in pieces: 24 are needed and 23 are there, so it isn't enough,
        // whatever is expected. For MAC 3 of 3 is enough. The row that is only text isn't printed.
        EXPECT_TRUE(printed.has_line({"TAZ", "PZ", "24,00", "23,00", "6,00", "NON DISPONIBILE"}))
            << printed.text();
        EXPECT_TRUE(printed.has_line({"MAC", "3,00", "3,00", "0,00", "ok"})) << printed.text();
        EXPECT_EQ(printed.text().find("apertura"), std::string::npos);
    }
    // From here on the server has no answer for MAC; the next two blocks rely on it.
    std::filesystem::remove(server.file("articles/MAC"));
    {
        const Printed printed;
        stampa_disp_quarvel(order);
        EXPECT_TRUE(printed.has_line({"Senza risposta dal servizio: MAC"})) << printed.text();
    }
    {
        OrderOf<Buying> longer = order;
        auto mill = order.rows[0];
        mill.set(DBRA::article, "MAC");
        // One row of MAC is in the order and 60 are added, so 61 names must be printed, however
        // many lines or pages that takes.
        longer.rows.insert(longer.rows.end(), 60, mill);
        const Printed printed;
        stampa_disp_quarvel(longer);
        const std::string text = printed.text();
        int named = 0;
        for (std::size_t at = text.find("MAC"); at != text.npos; at = text.find("MAC", at + 1))
            ++named;
        EXPECT_EQ(named, 61) << text;
    }
    {  // Codes that the firm gives by itself aren't his.
        change_settings([](auto status) { status.set(SYST::automatic_article_codes); });
        change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::alternative_code, "MILL-7"); });
        // Only this code has an answer, so the line below can appear only if the service was asked
        // for the alternative code. The print shows both.
        server.has("articles/MILL-7", "MILL-7\t3\t0");
        const Printed printed;
        stampa_disp_quarvel(order);
        EXPECT_TRUE(printed.has_line({"MAC", "MILL-7", "3,00", "3,00", "0,00", "ok"})) << printed.text();
    }
    server.is("error");
    const Printed printed;
    stampa_disp_quarvel(order);
    // When the connection fails, nothing is printed and the user gets a single message.
    EXPECT_TRUE(printed.pages.empty());
    ASSERT_EQ(printed.desk.said.size(), 1);
    EXPECT_TRUE(printed.desk.said[0].starts_with("Le disponibilità non sono arrivate."));
}

// ---- Orders

TEST_F(SupplierService, reads_an_order_as_its_card_has_it)
{
    // The new price is valid from today, so the order must carry it in place of the current one.
    change(DBMG::by_code("MAC"), [](auto& card) {
        card.set(DBMG::next_price, euro(300)).set(DBMG::next_price_from, today());  // it is the price by now
    });
    const OrderOf<Buying> order = two_boxes_and_a_mill();
    server.has("reply", "<html>OK ordine 77</html>");
    // The file is compared below as the server received it, with quantities in 11 places and
    // prices in 14.
    ASSERT_EQ(crea_file_quarvgate(order.number(), sent), 0);
    EXPECT_TRUE(sent.said.ends_with("accettato dalla procedura del fornitore Quarvel."));
    const std::string number = std::to_string(order.head[DBAQ::internal_number]);
    EXPECT_EQ(sent.path, scratch / "Prova_Out/OrderRequest_123456_" + number + ".txt");
    const auto us = company_record();
    const std::string our_data = "|telephone=" + us[TBUT::UTte] + "|fax=" + us[TBUT::UTfx]
        + "|tax=" + us[TBUT::UTcf] + "|vat=" + us[TBUT::UTpi] + "|mail=" + us[TBUT::UTem] + "|party=";
    const Record<DBMG::Stored> mill = find_record(DBMG::by_code("MAC"));
    // The order file has prices in lire with two decimals and a point, while text() writes a
    // comma.
    std::string price = mill[DBMG::next_price].lire.at(2).text();
    std::ranges::replace(price, ',', '.');
    // TAZ goes out under the supplier's code T-2; MAC has none, so its article is empty. The agent
    // AG1 is cut to AG, the remarks fill both notes, and the text row is left out. The last line
    // has no line end.
    EXPECT_EQ(server.noted("order"),
        "ORDERHEADER: action=NEW|customer=123456|code=segreto|number=" + number
            + "|date=2026-03-09|date2=2026-03-09|answer=N|notes=Suonare|notes2=Suonare|agent=AG\n"
              "ITEMOUT: article=T-2|quantity=      24.00|currency=LIT|price=       1234.50"
              "|description=Tazze & piattini 100% #3+è\n"
              "ITEMOUT: article=|quantity=       3.00|currency=LIT|price="
            + std::string(14 - price.size(), ' ') + price + "|description=" + mill[DBMG::MGDE]
            + "\n"
              "SHIPTO: name=Bar Aurora|more=|address="
            + order.head[DBAQ::destination_address] + "|postcode=" + order.head[DBAQ::destination_postcode]
            + "|town=" + order.head[DBAQ::destination_town]
            + "|province=" + order.head[DBAQ::destination_province] + our_data + std::string(bar)
            + "\nBILLTO: name=Noi|more=|address=" + order.head[DBAQ::invoiced_address]
            + "|postcode=" + order.head[DBAQ::invoiced_postcode] + "|town=" + order.head[DBAQ::invoiced_town]
            + "|province=" + order.head[DBAQ::invoiced_province] + our_data + order.head[DBAQ::invoiced]);

    // The request and the answer are kept beside the order, but the access code mustn't be in the
    // kept request.
    int kept = 0;
    for (const auto& file : std::filesystem::directory_iterator(scratch / "Prova_Out")) {
        const std::string name = file.path().filename();
        if (name.starts_with("http_req_")) {
            EXPECT_EQ(contents_of(file.path()).find("segreto"), std::string::npos);
        }
        kept += name.starts_with("http_re");
    }
    EXPECT_EQ(kept, 2) << "the request and its answer";
}

TEST_F(SupplierService, takes_an_order_only_with_its_ok)
{
    const std::int32_t order = two_boxes_and_a_mill().number();
    // The reply has to start with OK and a blank: "OK KO " is accepted, whereas "OK" alone counts
    // as no answer. An OK further on in the text doesn't help. A mood can spoil even a good reply,
    // and then the order isn't taken as accepted.
    const struct {
        const char* mood;
        const char* reply;
        std::int32_t result;
    } cases[] = {
        {"", "KO il cliente è bloccato, OK altrimenti", refusal::order_refused_by_supplier},
        {"", "OK KO ", 0},
        {"", "OK", refusal::order_unanswered},
        {"page", "OK ", refusal::order_unanswered},
        {"nothing", "OK ", refusal::order_unanswered},
        {"cut", "OK e grazie", refusal::order_unanswered},
        {"error", "OK ", transfer_error::refused},
    };
    for (const auto& c : cases) {
        server.has("reply", c.reply);
        server.is(c.mood);
        sent = {};
        EXPECT_EQ(crea_file_quarvgate(order, sent), c.result) << c.mood << c.reply;
        // The order's file stays whatever the outcome, so it is still there after a failure.
        EXPECT_TRUE(std::filesystem::exists(sent.path));
    }
    EXPECT_EQ(
        sent.at, "ATTENZIONE - Non e' stato possibile inviare l'ordine: si e' verificato un errore: -5003.");

    // With '1' the order is only written to the folder. The server's list of requests must be the
    // same before and after.
    settings.set_digit(LinkSettings::order_way, '1');
    ASSERT_GE(keep_link_settings(settings), 0);
    const std::string asked = server.noted("asked");
    ASSERT_EQ(crea_file_quarvgate(order, sent), 0);
    EXPECT_TRUE(sent.said.ends_with("nella cartellina Prova_Out.")) << sent.said;
    EXPECT_EQ(server.noted("asked"), asked);
}

TEST_F(SupplierService, takes_orders_on_its_ftp_server)
{
    const FileServer ftp;
    settings.set(LinkSettings::ftp_host, ftp.host);
    settings.set(LinkSettings::ftp_user, "norvo");
    settings.set(LinkSettings::ftp_password, "segreta");
    settings.set_digit(LinkSettings::order_way, '2');
    ASSERT_GE(keep_link_settings(settings), 0);
    const OrderOf<Buying> order = two_boxes_and_a_mill();
    ASSERT_EQ(crea_file_quarvgate(order.number(), sent), 0);
    EXPECT_EQ(sent.said, "L'ordine è sul server del fornitore.");
    // No folder is agreed here, so the file lies at the top of the FTP server, under the name it
    // has locally and with the same content.
    EXPECT_EQ(contents_of(ftp.folder / std::filesystem::path(sent.path).filename()), contents_of(sent.path));
}

}
}
