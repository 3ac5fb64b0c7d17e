#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/cards/saved_cards.h"

#include "database/archive.h"
#include "database/transaction.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/trade/lots.h"
#include "records/DBRT.h"
#include "tests/exchange/full_disk.h"
#include "tests/sales/sales_fixture.h"

#include <sstream>

namespace norvo {

using Lines = std::vector<std::string>;

class SavedCards : public Sales {
protected:
    explicit SavedCards(const std::string& seed = "counter")
        : Sales(seed)
    {
        zrt_udp.company_file = scratch / "Prova.SOLV";
        zrt_udp.archive_name = "Prova";
        set_company_open(true);
        switch_on(0x7F);
    }
    ~SavedCards() override { set_company_open(false); }

    static void switch_on(std::uint32_t archives)
    {
        change_settings([&](RecordRef<SYST::Stored> status) {
            const auto before = static_cast<std::uint32_t>(status[SYST::exported_archives]);
            status.set(SYST::exported_archives, static_cast<std::int32_t>(archives));
            ASSERT_EQ(begin_exports(status, before), 0);
        });
    }

    std::string path_of(const std::string& name) const { return (scratch / "Prova_Out/") + name; }
    Lines lines_of(const std::string& name) const
    {
        std::istringstream text(contents_of(path_of(name)));
        Lines lines;
        for (std::string line; std::getline(text, line, '\r');)
            lines.push_back(line);
        return lines;
    }
    // What has left since the last question: the first fields of its lines.
    std::string kinds(const std::string& name) const
    {
        std::string all;
        for (const std::string& line : lines_of(name))
            all += line.substr(0, line.find('\t')) + ' ';
        std::filesystem::remove(path_of(name));
        return all;
    }
};

static const std::string documents = "300_docfiscali.txt";

TEST_F(SavedCards, leave_once_and_drafts_when_they_are_final)
{
    Document note = saved(draft("DT", 10, bar, {{"MAC", 2}, {"ZUC", 1}}));
    export_saved_cards();
    EXPECT_EQ(kinds(documents), "");
    const Document invoice = confirmed(draft("FT", 11, hotel, {{"ZUC", 1}}));
    export_saved_cards();
    EXPECT_EQ(kinds(documents), "1 2 ");
    EXPECT_EQ(kinds("200_carscarico.txt"), "");  // the documents' own

    ASSERT_EQ(confirm(note), newly_confirmed);
    const RowWithLots row {1, "MAC", {{0, "S1", 1}, {0, "S2", 1}}};
    ASSERT_GE(manage_mv2lotti(find_record(DBMV::by_document(note.number())), {&row, 1}), 0);
    export_saved_cards();
    EXPECT_EQ(lines_of(documents).at(3), "99\tMAC\tS1\t1\t1");
    EXPECT_EQ(kinds(documents), "1 2 2 99 99 ");

    const Document deleted = saved(draft("DT", 12, bar, {{"MAC", 1}}));
    export_saved_cards();
    ASSERT_GE(ZRTDeleteArc(DBDF::code, deleted.number()), 0);
    export_saved_cards();
    EXPECT_EQ(kinds(documents), "");
}

TEST_F(SavedCards, wait_for_the_next_time_when_the_disk_is_full)
{
    confirmed(draft("FT", 11, hotel, {{"ZUC", 1}}));
    {
        const FullDisk disk;
        export_saved_cards();
    }
    EXPECT_EQ(kinds(documents), "");
    export_saved_cards();
    const Lines first = lines_of(documents);
    EXPECT_EQ(kinds(documents), "1 2 ");

    // Sent twice, it has the same mark.
    change_settings([](RecordRef<SYST::Stored> status) { status.set(SYST::exported_document, 0); });
    export_saved_cards();
    const Lines again = lines_of(documents);
    EXPECT_EQ(std::ranges::count(again, first.at(0)), 1);
}

TEST_F(SavedCards, begin_with_what_is_made_after_switching_on)
{
    switch_on(0);
    confirmed(draft("FT", 11, hotel, {{"ZUC", 1}}));
    switch_on(0x02);
    export_saved_cards();
    EXPECT_EQ(kinds(documents), "");
}

TEST_F(SavedCards, leave_with_the_work_that_hands_them_over)
{
    switch_on(0);
    const archinfo& parties = archive(DBCF::code);
    Card card(parties);
    {
        const Transaction undone;
        ASSERT_EQ(export_current_arch(parties, card), 0);
    }
    export_saved_cards();
    EXPECT_FALSE(std::filesystem::exists(path_of("exp.txt")));
    ASSERT_EQ(export_current_arch(parties, card), 0);
    export_saved_cards();
    export_saved_cards();
    EXPECT_EQ(lines_of("exp.txt").size(), 1);
}

static bool is_same(const Field& field, ConstBytes one, ConstBytes other)
{
    const bool is_pair = field.type == item_type::raw && field.length == 16;
    return is_pair ? rules::LireEuro(one).euro.compare(rules::LireEuro(other).euro) == 0
                   : std::ranges::equal(one, other);
}

// Each field that has a meaning elsewhere comes back as it was, and none of the others leaves.
static void expect_same_fields(Code archive, ConstBytes sent, ConstBytes read)
{
    const database::Archive& known = *database::find_archive(archive);
    for (const Field& field : known.fields) {
        const bool is_local = std::ranges::count(known.local, field.id, &Field::id) > 0;
        const ConstBytes value = field.in(read);
        if (is_local)
            EXPECT_TRUE(stored::is_blank(value, field.type)) << code_text(field.id);
        else
            EXPECT_TRUE(is_same(field, field.in(sent), value)) << code_text(archive) << field.offset;
    }
}

TEST_F(SavedCards, are_read_back_as_they_were)
{
    const Document invoice = confirmed(draft("FT", 11, hotel, {{"MAC", 3, "10+5"}, {"ZUC", 1}}));
    export_saved_cards();
    const archinfo& documents_here = archive(DBDF::code);
    Card sent(documents_here);
    ASSERT_EQ(DBXReadFiles(sent, invoice.number()), 0);
    const IEMType type = columns_of_cards(DBDF::code);
    RecordText file;
    ASSERT_EQ(file.open(path_of(documents)), 0);
    Card read(documents_here);
    ASSERT_EQ(IEMGetVariant(type, file), 1);
    ASSERT_EQ(IEMCopyTypeVariant(type, file, read.image(), 1), 0);
    expect_same_fields(DBDF::code, sent.bytes(), read.bytes());
    for (int row = 1; row <= sent.rows(); ++row) {
        ASSERT_EQ(IEMGetVariant(type, file), 2);
        ASSERT_EQ(IEMCopyTypeVariant(type, file, {documents_here.row_layout, read.add_row()}, 2), 0);
        expect_same_fields(DBRI::code, sent.row(row), read.row(row));
    }
    EXPECT_EQ(IEMGetVariant(type, file), file_error::end_of_file);
}

TEST_F(SavedCards, have_lines_for_spreadsheets_too)
{
    const Document invoice = confirmed(draft("FT", 11, hotel, {{"MAC", 3}, {"ZUC", 1}}));
    const archinfo& of = archive(DBDF::code);
    Card card(of);
    ASSERT_EQ(DBXReadFiles(card, invoice.number()), 0);
    const IEMType type = columns_of_cards(DBDF::code, Columns::all);
    const auto columns = [&] {
        std::string text;
        EXPECT_EQ(std_md_export(of, card, type, text, {.master_on_every_row = true}), 0);
        std::vector<std::size_t> counts;
        std::istringstream lines(text);
        for (std::string line; std::getline(lines, line, '\r');)
            counts.push_back(static_cast<std::size_t>(std::ranges::count(line, '\t')));
        return counts;
    };
    const std::size_t head = type.variants[0].size();
    const std::size_t both = head + 1 + type.variants[1].size();
    EXPECT_EQ(columns(), (std::vector {both, both}));
    card.remove_rows();
    EXPECT_EQ(columns(), std::vector {head});
}

// ---- Arriving. The archive plays the other side too: it doesn't know the marks of what it has sent.

class ArrivingCards : public SavedCards {
protected:
    explicit ArrivingCards(const std::string& seed = "counter")
        : SavedCards(seed)
    {
        std::filesystem::create_directory(incoming());
    }
    ~ArrivingCards() override { stop_auto_import(); }

    std::string incoming() const { return scratch / "Prova_In/"; }
    void receive(const std::string& name, const std::string& text) const
    {
        std::ofstream(incoming() + name, std::ios::binary) << text;
        while (do_auto_import(incoming())) { }
    }
    // Of the newest file whose name ends so.
    std::string log(std::string_view ending) const
    {
        for (const auto& entry : std::filesystem::directory_iterator(incoming()))
            if (entry.path().string().ends_with(ending))
                return contents_of(entry.path());
        return {};
    }
};

TEST_F(ArrivingCards, come_once_with_their_rows_and_lots)
{
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::has_lots, true); });
    Document note = draft("DT", 10, bar, {{"MAC", 2}, {"ZUC", 1}});
    make_description(DocumentTrade(note).insert_row(2), "Con filtro");
    note = confirmed(note);
    const RowWithLots row {1, "MAC", {{0, "S1", 1}, {0, "S2", 1}}};
    ASSERT_GE(manage_mv2lotti(find_record(DBMV::by_document(note.number())), {&row, 1}), 0);
    export_saved_cards();
    const std::string sent = contents_of(path_of(documents));
    std::filesystem::remove(path_of(documents));
    const Dec before = on_hand("MAC");

    receive(documents, sent + sent);
    EXPECT_FALSE(std::filesystem::exists(incoming() + documents));
    receive(documents, sent);
    EXPECT_EQ(log(".err"), "");
    const auto stored = all(DBDF::by_internal_number());
    ASSERT_EQ(stored.size(), 2);
    Document came;
    ASSERT_EQ(read_card(stored.back()[DBDF::internal_number], came), 0);
    ASSERT_EQ(came.rows.size(), note.rows.size());
    EXPECT_EQ(came.rows[0][DBRI::article_id], note.rows[0][DBRI::article_id]);
    EXPECT_EQ(came.head[DBDF::number], note.head[DBDF::number]);
    EXPECT_EQ(on_hand("MAC"), before - 2);
    std::map<int, Lots> lots;
    ASSERT_EQ(lotti2dds(find_record(DBMV::by_document(came.number()))[DBMV::number], lots), 0);
    EXPECT_EQ(lots[1].size(), 2);

    export_saved_cards();
    EXPECT_EQ(kinds(documents), "");  // it doesn't go back
}

class ArrivingEntries : public ArrivingCards {
protected:
    ArrivingEntries()
        : ArrivingCards("centred")
    {
    }
};

TEST_F(ArrivingEntries, come_with_their_shares_of_the_cost_centres)
{
    const std::string entries = "600_primanota.txt";
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    entry.head.set(DBPN::document, "77");
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 100, "22", 22, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    ASSERT_GE(dfpn2movcentricr(entry), 0);
    export_saved_cards();
    ASSERT_GE(ZRTDeleteArc(DBPN::code, entry.number()), 0);  // the other side doesn't have that invoice yet
    receive(entries, contents_of(path_of(entries)));
    EXPECT_EQ(log(".err"), "");
    JournalEntry came;
    ASSERT_EQ(read_entry(entry.number() + 1, came), 0);
    EXPECT_EQ(came.party, entry.party);
    EXPECT_EQ(came.vat_rows.at(0).taxable, Dec(100));
    EXPECT_EQ(came.instalments.size(), entry.instalments.size());
    Allocations shares;
    ASSERT_EQ(centriCR2dds(came, shares), 0);
    ASSERT_EQ(shares.size(), 1);
    EXPECT_EQ(allocated(shares.begin()->second), Dec(100));
}

TEST_F(ArrivingEntries, make_their_own_payment)
{
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    entry.head.set(DBPN::document, "78").set(DBPN::collection_reason, "PAG");
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 100, "22", 22, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    ASSERT_TRUE(record_by_id<DBPN::Stored>(entry.number() + 1)[DBPN::automatic]);
    export_saved_cards();
    EXPECT_EQ(kinds("600_primanota.txt"), "3 4 4 4 ");  // one head: the invoice's
}

TEST_F(ArrivingCards, wait_in_a_log_until_their_codes_are_known)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}}));
    confirmed(draft("FT", 11, hotel, {{"ZUC", 1}}));
    export_saved_cards();
    std::string sent = contents_of(path_of(documents));
    const std::size_t code = sent.find(bar);
    ASSERT_NE(code, sent.npos);
    sent.replace(code, bar.size(), "C99999");
    receive(documents, sent);
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 3);
    std::string refused = log(".err");
    ASSERT_NE(refused.find("C99999"), refused.npos);
    refused.replace(refused.find("C99999"), bar.size(), bar);
    receive(documents, refused);
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 4);
}

TEST_F(ArrivingCards, of_another_version_or_cut_off_are_not_taken)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}}));
    export_saved_cards();
    std::string sent = contents_of(path_of(documents));
    receive(documents, sent.substr(0, sent.size() - 20));
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 1);
    const std::size_t end_of_mark = sent.find('\r');
    sent[end_of_mark - 1] = sent[end_of_mark - 1] == '0' ? '1' : '0';
    receive(documents, sent);
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 1);
    EXPECT_TRUE(std::filesystem::exists(incoming() + documents));
}

}
