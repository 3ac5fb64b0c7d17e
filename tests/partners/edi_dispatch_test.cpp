/*
 * Exports delivery notes as DESADV files and reads them back to compare fields with known values.
 * A note is drafted, saved or confirmed and sent through export_ddt, and the written file is cut
 * into records by the column table below. The fixture's sent holds the outcome of the last export,
 * so checks on it must come before the next one. Refusals are tested by calling export_ddt
 * directly, since sent_records expects success.
 */
#include "common/errors-sales.h"
#include "common/partners.h"
#include "kt4/base/text.h"
#include "norvo/partners/edi/dispatch_advice.h"
#include "norvo/prints/job.h"
#include "records/DBOR.h"
#include "tests/exchange/full_disk.h"
#include "tests/partners/edi_fixture.h"

namespace norvo {
namespace {

// A record has a tag, a length and named fields with start, counted from 0, and width. In DTM the
// last field starts at 41 and is 3 wide, which ends at the record length of 44.
const std::vector<EdiLayout> desadv {
    {"BGM", 162, {{"recipient", 56, 35}, {"message", 109, 6}, {"number", 115, 35}, {"date", 150, 8}}},
    {"DTM", 44, {{"kind", 3, 3}, {"date", 6, 8}, {"form", 41, 3}}},
    {"RFF", 53, {{"kind", 3, 3}, {"number", 6, 35}, {"date", 41, 8}}},
    {"NAD", 377,
        {{"role", 3, 2}, {"code", 6, 35}, {"kind", 41, 2}, {"name", 44, 70}, {"address", 114, 70},
            {"town", 184, 35}, {"country", 237, 2}, {"rea", 275, 10}}},
    {"TDT", 118, {{"stage", 3, 2}, {"vat", 51, 12}, {"carrier", 68, 35}}},
    {"LIN", 223,
        {{"line", 3, 6}, {"barcode", 9, 16}, {"our code", 82, 16}, {"text", 152, 35}, {"count", 187, 15}}},
    {"RFR", 53, {{"kind", 3, 2}, {"order", 6, 28}, {"line", 34, 7}, {"date", 41, 8}}},
    {"CCI", 54, {{"number", 3, 6}, {"code", 19, 29}}},
    {"CNT", 24, {{"kind", 3, 2}, {"sum", 6, 15}}},
};

class EdiDispatch : public EdiPartners {
protected:
    std::vector<EdiRecord> sent_records(const Document& document)
    {
        // Emptied first, so that nothing from an earlier export in the same test can pass for this
        // one's result.
        sent = {};
        const Unattended nobody;
        EXPECT_EQ(export_ddt(document.number(), sent), 0);
        return read_edi(desadv, contents_of(sent.path));
    }
};

TEST_F(EdiDispatch, says_what_comes_in_which_parcel)
{
    const auto order = find_record(DBOR::by_number(1));
    change(DBOR::by_number(1), [](auto& card) { card.set(DBOR::their_reference, "A-4711"); });
    Document note = draft("DT", 19, bar, {{"MAC", 2}, {"TAZ", 1}, {"ZUC", "0,5"_d}});
    // What follows the # becomes the CCI code: 18 digits get 00 in front, while X7 stays as it is.
    // The third row has no reference and yields no CCI.
    note.rows[0].set(DBRI::order, order[DBOR::internal_number]).set(DBRI::reference, "R1#123456789012345678");
    note.rows[1].set(DBRI::order, order[DBOR::internal_number]).set(DBRI::reference, "R2#X7");
    note.head.set(DBDF::parcels, 3).set(DBDF::their_reference, "A-9");
    const auto records = sent_records(confirmed(note));
    EXPECT_EQ(sent.said, "Generato il file DESADV0000001.txt (DdT nr. 1).");
    // Quantities have three implied decimals, so 000000000000500 is 0,5. CNT counts the 3 parcels,
    // not the 3,5 pieces. The third row belongs to no order, so its RFR falls back on the note's
    // own A-9 with a date of zeros.
    const struct {
        const char *tag, *field;
        Texts texts;
    } expected[] = {
        {"BGM", "message", {"DESADV"}},
        {"RFF", "kind", {"AAS", "ON"}},
        {"RFF", "number", {"1", "A-4711"}},
        {"RFF", "date", {"20260319", "20260309"}},
        {"NAD", "role", {"BY", "DP", "SU", "PW", "IV"}},
        {"NAD", "code", {"8098765000013", "8098765000020", "09142700351", "09142700351", "09235810349"}},
        {"NAD", "kind", {"14", "14", "VA", "VA", "VA"}},
        {"LIN", "count", {"000000000002000", "000000000001000", "000000000000500"}},
        {"RFR", "order", {"A-4711", "A-4711", "A-9"}},
        {"RFR", "date", {"20260309", "20260309", "00000000"}},
        {"CCI", "code", {"00123456789012345678", "X7"}},
        {"CNT", "sum", {"000000000003000"}},
    };
    for (const auto& e : expected)
        EXPECT_EQ(all(records, e.tag, e.field), e.texts) << e.tag << " " << e.field;
}

TEST_F(EdiDispatch, tells_the_online_retailer_when_it_arrives)
{
    // The settings file is written anew, so the usual values have to be repeated before the two
    // for the online retailer.
    agree(std::string(agreed_values) + "edi.clienti_online = C00001\nedi.online = 8055555000011\n");
    const auto records = sent_records(confirmed(draft("DT", 19, bar, {{"MAC", 2}})));  // a Thursday
    EXPECT_EQ(all(records, "DTM", "date"), (Texts {"20260319", "20260323"}));
    EXPECT_EQ(all(records, "CNT", "kind"), (Texts {"11", "33"}));

    const auto day = [](int year, int month, int number) {
        return static_cast<DayNumber>(day_number(year, month, number));
    };
    // Two working days after Thursday 2 March 2017 is Monday 6; when that Monday is passed as a
    // holiday, it is Tuesday 7.
    const DayNumber monday[] = {day(2017, 3, 6)};
    EXPECT_EQ(edi::expected_delivery(day(2017, 3, 2), {}), day(2017, 3, 6));
    EXPECT_EQ(edi::expected_delivery(day(2017, 3, 2), monday), day(2017, 3, 7));
    // From Wednesday 8 the second working day would be Friday 10, a holiday here, and the weekend
    // does not count either, so Monday 13.
    const DayNumber friday[] = {day(2017, 3, 10)};
    EXPECT_EQ(edi::expected_delivery(day(2017, 3, 8), friday), day(2017, 3, 13));
}

TEST_F(EdiDispatch, announces_only_what_leaves)
{
    Document note = draft("DT", 19, bar, {{"MAC", 2}, {"TAZ", -1}, {"ZUC", 1}});
    EXPECT_EQ(all(sent_records(saved(note)), "LIN", "line"), (Texts {"000001", "000002"}));
    EXPECT_EQ(
        sent.left_out, Texts {"Riga 2, articolo TAZ: Una quantità è negativa, e il file non può portarla."});
    const Unattended nobody;
    // With no other row left to send, the negative quantity refuses the whole note.
    EXPECT_EQ(
        export_ddt(saved(draft("DT", 19, bar, {{"TAZ", -1}})).number(), sent), refusal::negative_quantity);
}

TEST_F(EdiDispatch, cuts_what_has_no_room_and_may_announce_nothing)
{
    change_settings([](auto status) { status.set(SYST::quantity_decimals, 4); });
    // The fourth decimal is cut, not rounded: 0,1239 becomes 123 thousandths, not 124.
    Document note = draft("DT", 19, bar, {{"MAC", "0,1239"_d}, {"TAZ", 1'000'000}});
    EXPECT_EQ(all(sent_records(saved(note)), "LIN", "count"), (Texts {"000000000000123", "000001000000000"}));
    note = draft("DT", 19, bar, {});
    // A row of mere description gives no LIN, yet the export succeeds.
    note.rows.emplace_back().set(DBRI::article, "#").set(DBRI::description, "Campioni");
    EXPECT_TRUE(all(sent_records(saved(note)), "LIN", "count").empty());
}

TEST_F(EdiDispatch, takes_any_text)
{
    change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFDE, wild).set(DBCF::CFin, wild); });
    change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::description, wild); });
    Document note = draft("DT", 19, bar, {{"MAC", 1}});
    // Line breaks, quotes and a second separator must not split a record or shift a field.
    note.rows[0].set(DBRI::reference, "a\tb\r\n;#\"7");
    note.head.set(DBDF::their_reference, "\"9;\r\n");
    const auto records = sent_records(saved(note));
    EXPECT_EQ(tags(records),
        (Texts {"BGM", "RFF", "RFF", "NAD", "NAD", "NAD", "NAD", "NAD", "TDT", "LIN", "RFR", "CCI", "CNT"}));
    EXPECT_EQ(to_utf8(all(records, "LIN", "text").front()), "L'\"Età\"; 5 €  DET fine");
}

TEST_F(EdiDispatch, needs_to_know_the_place)
{
    change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFR3, ""); });
    const Document note = saved(draft("DT", 19, bar, {{"MAC", 2}}));
    const Unattended nobody;
    EXPECT_EQ(export_ddt(note.number(), sent), refusal::delivery_point_missing);
    EXPECT_EQ(sent.at, "Bar Aurora");
    // The field emptied before is filled again, so that a single gap explains the refusal.
    change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFR3, "1").set(DBCF::CFRI, ""); });
    EXPECT_EQ(export_ddt(note.number(), sent), refusal::edi_code_missing);
    change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFRI, "1").set(DBCF::CFcp, ""); });
    EXPECT_EQ(export_ddt(note.number(), sent), refusal::address_has_gaps);
}

}
}
