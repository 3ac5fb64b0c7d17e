/*
 * Orders, deliveries and serial numbers are put into a test archive, exported to tab-separated
 * files in a scratch folder, and read back column by column. The fixture sets up the firm's
 * settings and four destination cards. The tests add confirmed orders through `ordered`, deliver
 * units through `deliver`, run the export and then parse what it wrote. Deliveries have to be in
 * place before the export, since the files are a picture of the archive at that moment. The last
 * tests send the same files to a file server and look at the journal and the log that the sending
 * leaves.
 */
#include "norvo/partners/sap/contract_export.h"
#include "norvo/partners/sap/contract_lines.h"
#include "norvo/partners/sap/contract_upload.h"
#include "norvo/sales/lots/lot_files.h"
#include "norvo/trade/lots.h"
#include "records/LGLG.h"
#include "tests/partners/partner_orders.h"
#include "tests/prints/printed.h"
#include "tests/transfers/folder_transfers.h"

namespace norvo {
namespace {

using Texts = std::vector<std::string>;

// What those who follow their orders call the fields of a line.
constexpr const char* of_orders[] = {"counter", "", "", "", "", "order", "row", "reference", "position",
    "ordered on", "destination", "name", "more name", "address", "town", "postcode", "province", "carrier",
    "remarks", "code", "part", "article", "description", "quantity", "delivered", "expected", "delivery date",
    "second date", "freight", "state", "delivery", "review", "appearance", "text"};
// The empty names stand for columns that no test looks up. They only keep the later names at their
// right positions.
constexpr const char* of_serials[] = {"counter", "", "", "", "", "order", "row", "serial", "date"};
// This layout and the next have no counter in front, and their lines end in "\r\n", so they are
// read with that end.
constexpr const char* of_new_serials[] = {"date", "company", "name", "address", "postcode", "town",
    "province", "telephone", "contact", "model", "serial", "part", "code", "reference"};
constexpr const char* of_second_layout[] = {"reseller", "delivery", "date", "reference", "ordered on",
    "maker", "description", "serial", "place", "causal"};
// These are 16 names for lines of 17 or 18 fields. The fields behind the last name can be counted
// but not looked up.
constexpr const char* of_consignees[] = {"counter", "", "", "", "", "code", "reference", "name", "more name",
    "address", "postcode", "town", "province", "first reference", "telephone", "contact"};

class TabbedFile {
public:
    // `names` is kept as a view, so the array must outlive the object; the arrays above are
    // constants of the whole program. The fields are copies, and `text` may go after the
    // constructor.
    TabbedFile(std::span<const char* const> names, const std::string& text, const std::string& end = "\n")
        : names(names)
    {
        // An empty text gives no lines at all, which is not the same as one empty line: that has
        // one empty field.
        for (std::size_t at = 0; at < text.size();) {
            const std::size_t stop = text.find(end, at);
            // A file that was cut off in its last line is thus an error and does not pass as a
            // shorter one.
            if (stop == text.npos)
                throw std::runtime_error("the last line has no end");
            Texts& line = lines.emplace_back();
            // `<=` lets the empty field behind a last tab count: "a\t" gives "a" and "", two
            // fields. With `<` the counts of fields in the tests would be one too low for such
            // lines.
            for (std::size_t field = at; field <= stop;) {
                // The next tab may belong to a later line, or there may be none; the end of this
                // line then closes the field.
                const std::size_t tab = std::min(text.find('\t', field), stop);
                line.push_back(text.substr(field, tab - field));
                field = tab + 1;
            }
            at = stop + end.size();
        }
    }
    // Without the blanks behind it.
    std::string at(std::size_t line, std::string_view name) const
    {
        // The first match counts and gives the index of the field. `name` has to be one of
        // `names`, and a line too short for that index throws.
        const auto found = std::ranges::find(names, name);
        const std::string& text = lines.at(line).at(static_cast<std::size_t>(found - names.begin()));
        // For a field of blanks alone `find_last_not_of` gives `npos`, and `npos + 1` is 0, so the
        // result is empty.
        return text.substr(0, text.find_last_not_of(' ') + 1);
    }
    Texts all(std::string_view name) const
    {
        Texts texts;
        for (std::size_t line = 0; line < lines.size(); ++line)
            texts.push_back(at(line, name));
        return texts;
    }

    std::vector<Texts> lines;

private:
    const std::span<const char* const> names;
};

class Contracts : public PartnerOrders {
protected:
    // The settings and cards that the expected texts below are made of. Whoever changes a value
    // here changes what several tests look for.
    Contracts()
    {
        turn(program_option::reseller, true);
        agree("kpz.stampanti = mac\nkpz.cliente = Banca KPZ SpA\nkpz.modello.P-1 = Stilo 7\nmuren.cliente = "
              "Muren Srl\nmuren.esclusi = zuc\n");
        // The code that the files show for MAC: the part becomes "00001000P-1" for one contract
        // and "P-1" for the other. It is also the key of the setting `kpz.modello.P-1`, from which
        // the model "Stilo 7" comes.
        change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::alternative_code, "P-1"); });
        // One SC is 12 units, so that 2 SC ordered are exported as "24,00".
        change(DBMG::by_code("TAZ"),
            [](auto& card) { card.set(DBMG::second_unit, "SC").set(DBMG::conversion, 12); });
        // The codes differ only in their second character, and that tells the files apart: `#`
        // goes to consumab, `*` to stp, `%` to s_muren and `!` to pc_muren.
        for (const std::string code : {"C#0001", "C*0001", "C%0001", "C!0001"}) {
            Record<DBCF::Stored> card;
            card.set(DBCF::CFCD, code)
                .set(DBCF::CFDE, "Filiale")
                .set(DBCF::CFte, "0522")
                .set(DBCF::CFrn, "Ada");
            card.set(DBCF::CFRI, "R77").set(DBCF::CFin, "Via Po 3").set(DBCF::CF1a, "Piano 2");
            EXPECT_GT(add_card(card), 0);
        }
    }
    ~Contracts() override
    {
        // The clock and the option are set for the whole program, so both are put back for the
        // tests that follow.
        install_clock(nullptr);
        turn(program_option::reseller, false);
    }

    // Makes a confirmed order of the customer `bar` for one of the four destinations. `more` runs
    // last, so a test can replace what is set here, as the one with "AB1#resto" does with the
    // remarks.
    OrderOf<Selling> ordered(
        std::string_view destination, const std::vector<Sold>& goods,
        const std::function<void(OrderOf<Selling>&)>& more = [](auto&) {})
    {
        return confirmed_order<Selling>(bar, goods, [&](auto& order) {
            order.head.set(DBOR::destination, destination).set(DBOR::destination_name, "Filiale");
            order.head.set(DBOR::destination_town, "Parma").set(DBOR::destination_address, "Via Po 3");
            order.head.set(DBOR::remarks, "SAB12#resto delle note").set(DBOR::delivery_text, "Franco");
            more(order);
        });
    }
    // One unit of the order's first row, with its serial number. Answers the movement.
    static std::int32_t deliver(const OrderOf<Selling>& order, const std::string& serial, int row = 1)
    {
        // The delivered article is MAC whatever the order holds, so `row` must be the number of
        // its MAC row, counted from 1 and with the rows of text.
        Document note = draft("DT", 12, bar, {{"MAC", 1}});
        // Ties the delivered row to its order, so that the export can count it as delivered there.
        note.rows[0].set(DBRI::order, order.head[DBOR::internal_number]).set(DBRI::order_row, row);
        note = saved(note);
        // The movement is looked up by the number of the note, so the note has to be saved first.
        const auto movement = find_record(DBMV::by_document(note.number()));
        const RowWithLots lots {1, "MAC", {{0, serial, 1}}};
        EXPECT_GE(manage_mv2lotti(movement, {&lots, 1}), 0);
        return movement.id;
    }
    // Fills the first of the order's advances. Number 12345 with year "08" comes out as the
    // delivery "2008_12345", and the date as the delivery date. The order that another test
    // delivers without this step is still "In Consegna".
    static void note_delivery(const OrderOf<Selling>& order, int number, std::string_view year)
    {
        change(DBOR::by_internal_number(order.head[DBOR::internal_number]), [&](auto& head) {
            head[DBOR::advance[0]]
                .set(DBOR::Advance::number, number)
                .set(DBOR::Advance::suffix, year)
                .set(DBOR::Advance::date, march(12));
        });
    }
    std::string file(const std::string& name) const { return contents_of(scratch.folder / name); }

    Unattended desk;
};

}

TEST_F(Contracts, tell_the_bank_what_it_ordered_and_had)
{
    const auto supplies = ordered("C#0001", {{"TAZ", 2}, {"ZUC", 5}}, [](auto& order) {
        TradeRow(Selling::fields.row, order.rows[0].bytes()).set(&OfRow::unit, "SC");
        // All 5 pieces are withheld, so this row stays out of the file and one line is left.
        order.rows[1].set(DBRO::not_evadable, rules::RowQuantity(5));
    });
    // MAC is in the setting `kpz.stampanti` and TAZ is not, so ordini_stp.tab gets one line from
    // these two rows.
    const auto printers = ordered("C*0001", {{"MAC", 2}, {"TAZ", 1}}, [](auto& order) {
        order.head.set(DBOR::their_reference, "V prot. 4711 a      del 12.03.2009").set(DBOR::causal, "9030");
        // The export takes this apart into the reference "4500000042" and the position "00030".
        order.rows[0].set(DBRO::reference, "XML 4500000042 POS: 00030");
    });
    deliver(printers, "S1");
    note_delivery(printers, 12345, "08");
    ASSERT_EQ(esportazione_ordini_kpz(), 0);

    const TabbedFile consumables(of_orders, file("ordini_consumab.tab"));
    ASSERT_EQ(consumables.lines.size(), 1U);
    EXPECT_EQ(consumables.lines[0].size(), 31U);
    const TabbedFile sold(of_orders, file("ordini_stp.tab"));
    ASSERT_EQ(sold.lines.size(), 1U);
    // The counter is 1 in the first file and 2 in the second, so counting does not start again
    // with each file. Of the remarks "SAB12#resto delle note", what stands before the `#` gives
    // the code "AB12".
    const struct {
        const TabbedFile& file;
        const char* field;
        std::string text;
    } expected[] = {
        {consumables, "counter", "1"},
        {consumables, "quantity", "24,00"},
        {consumables, "delivered", "0,00"},
        {consumables, "state", "Acquisito"},
        {consumables, "delivery", "2006_0"},
        {consumables, "part", "00001000"},
        {sold, "counter", "2"},
        {sold, "order", std::to_string(printers.head[DBOR::internal_number])},
        {sold, "reference", "4500000042"},
        {sold, "position", "00030"},
        {sold, "ordered on", "2026-03-09"},
        {sold, "remarks", "esto delle note"},
        {sold, "code", "AB12"},
        {sold, "part", "00001000P-1"},
        {sold, "quantity", "2,00"},
        {sold, "delivered", "1,00"},
        {sold, "delivery date", "2026-03-12"},
        {sold, "freight", "Franco"},
        {sold, "state", "Consegnato"},
        {sold, "delivery", "2008_12345"},
    };
    for (const auto& e : expected)
        EXPECT_EQ(e.file.at(0, e.field), e.text) << e.field;

    const TabbedFile serials(of_serials, file("matricole_stp.tab"));
    EXPECT_EQ(serials.all("serial"), Texts {"S1"});
    const TabbedFile fresh(of_new_serials, file("matricole_da_inviare.tab"), "\r\n");
    ASSERT_EQ(fresh.lines.size(), 1U);
    // Joined so that one comparison covers three fields: the customer is from the settings, the
    // telephone and the contact from the destination's card.
    EXPECT_EQ(
        fresh.at(0, "company") + fresh.at(0, "telephone") + fresh.at(0, "contact"), "Banca KPZ SpA0522Ada");
    EXPECT_EQ(fresh.at(0, "model") + fresh.at(0, "serial") + fresh.at(0, "code"), "Stilo 7S1AB12");
    const TabbedFile second(of_second_layout, file("matricole_kpz_new_fmt.tab"), "\r\n");
    ASSERT_EQ(second.lines.size(), 1U);
    EXPECT_EQ(second.at(0, "reseller") + second.at(0, "delivery") + second.at(0, "maker"),
        "Tolvanek SpA12345Epson");
    // The day in the customer's own reference, "del 12.03.2009", and not the day of the order.
    EXPECT_EQ(second.at(0, "ordered on"), "12/03/2009");
    EXPECT_EQ(second.at(0, "place") + second.at(0, "causal"), "Parma Via Po 3Presa visione");
}

// Whoever sends them by hand finds those of yesterday in "Old".
TEST_F(Contracts, give_each_serial_number_to_the_bank_once)
{
    // The counter is static because the lambda captures nothing, and the remainder keeps it from 0
    // to 59. With a clock that stands still, two runs would put files away under the same name.
    install_clock([] {  // that goes on: what is put away is named by its second
        static std::int16_t second = 0;
        second = static_cast<std::int16_t>((second + 1) % 60);
        return DateRecord {.year = 2026, .month = 3, .day = 31, .hour = 9, .second = second};
    });
    const auto order = ordered("C*0001", {{"MAC", 3}});
    deliver(order, "S1");
    ASSERT_EQ(esportazione_ordini_kpz(), 0);
    // The movement of the last serial number, which the archive must remember once the export has
    // succeeded.
    const std::int32_t last = deliver(order, "S2");
    {
        // The block gives the room back before the export is tried again.
        const FullDisk disk(9);  // has room for all but the second file of new numbers
        EXPECT_LT(esportazione_ordini_kpz(), 0);
        EXPECT_FALSE(std::filesystem::exists(std::string(scratch / "matricole_da_inviare.tab")));
    }
    // The run that failed has not used up S2: the next one brings it, and without S1, which went
    // out with the first run.
    ASSERT_EQ(esportazione_ordini_kpz(), 0);
    EXPECT_EQ(
        TabbedFile(of_new_serials, file("matricole_da_inviare.tab"), "\r\n").all("serial"), Texts {"S2"});
    EXPECT_EQ(record_by_id<SYST::Stored>(1)[SYST::exported_serial], last);
    ASSERT_EQ(esportazione_ordini_kpz(), 0);
    // With nothing new both files are empty, while matricole_stp.tab goes on listing every serial
    // number.
    EXPECT_EQ(file("matricole_da_inviare.tab") + file("matricole_kpz_new_fmt.tab"), "");
    EXPECT_EQ(TabbedFile(of_serials, file("matricole_stp.tab")).all("serial"), (Texts {"S1", "S2"}));
    std::string old;
    // The files are joined because their names depend on the clock. The tab in front and the blank
    // behind show that the whole field is S1 and not the start of a longer number.
    for (const auto& put_away : std::filesystem::directory_iterator(scratch / "Old"))
        old += contents_of(put_away.path());
    EXPECT_NE(old.find("\tS1 "), old.npos);
    EXPECT_NE(old.find("\tS2 "), old.npos);
}

TEST_F(Contracts, tell_the_office_what_its_orders_say_above_their_articles)
{
    // The three texts go in at the top, so MAC moves from row 1 to row 4. That is why the delivery
    // names row 4 and the file shows "4". The second text yields "Anna Bianchi" and the third the
    // reference "4711/A".
    const auto order = ordered("C%0001", {{"MAC", 1}, {"ZUC", 1}}, [](auto& order) {
        describe<Selling>(order, 0, "Ordine");
        describe<Selling>(order, 1, "Responsabile....Anna Bianchi");
        describe<Selling>(order, 2, "Protocollo4711/A");
        order.head.set(DBOR::remarks, "AB1#resto").set(DBOR::review_date, march(10));
        order.head.set(DBOR::appearance, "Scatole");
    });
    deliver(order, "S1", 4);
    ordered("C!0001", {{"MAC", 1}, {"ZUC", 1}});
    ASSERT_EQ(esportazione_ordini_kpz(), 0);
    const TabbedFile rows(of_orders, file("ordini_s_muren.tab"));
    // Both articles are here, while the pc file below has MAC alone: `muren.esclusi = zuc` takes
    // effect only there.
    ASSERT_EQ(rows.lines.size(), 2U);
    // The 31 fields of the other contract, and then review, appearance and text.
    EXPECT_EQ(rows.lines[0].size(), 34U);
    for (const auto& [field, text] : std::vector<std::pair<const char*, std::string>> {{"row", "4"},
             {"reference", "4711/A"}, {"text", "Anna Bianchi"}, {"code", "AB1"}, {"part", "P-1"},
             {"review", "2026-03-10"}, {"appearance", "Scatole"}, {"state", "In Consegna"}})
        EXPECT_EQ(rows.at(0, field), text) << field;
    EXPECT_EQ(TabbedFile(of_orders, file("ordini_pc_muren.tab")).all("article"), Texts {"MAC"});
    const std::string fuji = file("matricole_fuji.tab");
    EXPECT_EQ(std::ranges::count(fuji, '\t'), 14);
    EXPECT_NE(fuji.find("\tMuren Srl\t"), fuji.npos) << fuji;
}

TEST_F(Contracts, of_customers_that_a_firm_lacks_need_no_agreement)
{
    for (const char* const code : {"C%0001", "C!0001"})
        ASSERT_GE(ZRTDeleteArc(DBCF::code, find_record(DBCF::by_code(code)).id), 0);
    // These settings replace the earlier ones, so nothing of `muren` is left. The export still has
    // to get through, because no destination of that firm is on file.
    agree("kpz.stampanti = MAC\nkpz.cliente = Banca\n");
    // Hides the `desk` of the fixture, so that `said` begins empty here.
    const Unattended desk;
    esportazione_kpz();
    ASSERT_EQ(desk.said.size(), 1u);
    EXPECT_TRUE(desk.said[0].starts_with("I file di ordini")) << desk.said[0];
}

TEST_F(Contracts, list_who_can_get_goods)
{
    // Quotes, a semicolon, a tab, a line end and letters outside ASCII in a name. If the tab or
    // the line end reached the file, the counts of lines and fields below would be wrong.
    for (const char* const code : {"C#0001", "C!0001"})
        change(DBCF::by_code(code), [](auto& card) { card.set(DBCF::CFDE, "\"Zoè\";\tMilano\r\n€"); });
    ASSERT_EQ(esportazione_ordini_kpz(), 0);
    // The four cards have the same reference R77, yet each file has its own rule: whole, without
    // its first letter, or "0001" out of the destination's code.
    const struct {
        const char *file, *reference;
        std::size_t fields;
    } cases[] = {{"destinatari_consumab.tab", "R77", 17}, {"destinatari_stp.tab", "77", 17},
        {"destinatari_s_muren.tab", "0001", 18}, {"destinatari_pc_muren.tab", "R77", 18}};
    for (const auto& c : cases) {
        const TabbedFile consignees(of_consignees, file(c.file));
        ASSERT_EQ(consignees.lines.size(), 1U) << c.file;
        EXPECT_EQ(consignees.lines[0].size(), c.fields) << c.file;
        EXPECT_EQ(consignees.at(0, "reference"), c.reference);
        EXPECT_EQ(consignees.at(0, "first reference"), "Piano 2");
    }
}

// ---- On their way

static Texts in_words(const std::vector<sap::UploadedFile>& files)
{
    Texts texts;
    for (const sap::UploadedFile& file : files)
        texts.push_back(std::to_string(file.number) + " " + file.name + (file.result.ok() ? "" : " fails"));
    return texts;
}

TEST_F(Contracts, reach_the_server_but_for_the_file_that_it_refuses)
{
    ordered("C*0001", {{"MAC", 2}});
    ASSERT_EQ(esportazione_ordini_kpz(), 0);
    const FileServer server;
    for (const char* const folder : {"kpzdata", "s_murendata", "pc_murendata"})
        std::filesystem::create_directory(server.folder / folder);
    // A folder that is not empty stands where the file should go, so the server cannot store it
    // under that name.
    std::filesystem::create_directories(server.folder / "kpzdata/destinatari_stp.tab/taken");
    std::vector<sap::UploadedFile> files;
    const auto tell = [&](const sap::UploadedFile& file) { files.push_back(file); };
    sap::upload_contract_files(server.session(), scratch / "", {}, tell);
    // The third file fails and the eight after it are sent all the same. Numbers 6 to 8 come
    // twice, once for each of the two muren folders.
    EXPECT_EQ(in_words(files),
        (Texts {"1 destinatari_consumab.tab", "2 ordini_consumab.tab", "3 destinatari_stp.tab fails",
            "4 ordini_stp.tab", "5 matricole_stp.tab", "6 destinatari_s_muren.tab", "7 ordini_s_muren.tab",
            "8 matricole_s_muren.tab", "6 destinatari_pc_muren.tab", "7 ordini_pc_muren.tab",
            "8 matricole_pc_muren.tab"}));
    PartnerJournal journal("");
    EXPECT_EQ(sap::note_uploads(files, journal), 10);
    EXPECT_EQ(journal.lines()[1], "ordini_consumab.tab: arrivato");
    EXPECT_TRUE(journal.lines()[2].starts_with("destinatari_stp.tab: non arrivato. ")) << journal.lines()[2];
    EXPECT_EQ(contents_of(server.folder / "kpzdata/ordini_stp.tab"), file("ordini_stp.tab"));
    EXPECT_TRUE(std::filesystem::exists(server.folder / "pc_murendata/matricole_pc_muren.tab"));
}

TEST_F(Contracts, log_in_as_their_file_says)
{
    const std::string login = scratch / "ftp_access.txt";
    // Three kinds of line end in one file, and each of them has to end its line.
    write_text(login, "127.0.0.1:1\r\nnorvo\rsegreta\n");
    const Kt2InetSession server = sap::contract_server(scratch / "");
    EXPECT_EQ(server.host + " " + server.user + " " + server.password, "127.0.0.1:1 norvo segreta");
    using std::filesystem::perms;
    // After the reading, the file with the password is open to its owner alone.
    EXPECT_EQ(std::filesystem::status(login).permissions(), perms::owner_read | perms::owner_write);

    ASSERT_EQ(esportazione_ordini_kpz(), 0);
    Printed printed;
    // The host in the file is port 1 of this machine, where no server is expected, so none of the
    // 11 files arrives.
    upload_kpz();
    EXPECT_TRUE(printed.has_line({"File arrivati al server: 0. Non arrivati: 11."})) << printed.text();
    int failures = 0;
    // Goes through the log from record 1 up to the first number that has no record.
    for (std::int32_t line = 1; const auto said = record_by_id<LGLG::Stored>(line); ++line)
        failures
            += said[LGLG::action] == static_cast<std::int32_t>(id("FTPS")) && said[LGLG::parameters[2]] < 0;
    EXPECT_EQ(failures, 2);
}

}
