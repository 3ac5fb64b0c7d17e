// Fees of payees, remittances of the tax withheld, and receipts of the tills.
#include "kt4/base/format.h"
#include "norvo/accounting/fees/fee.h"
#include "norvo/exchange/books/tables.h"
#include "norvo/exchange/books/trade_columns.h"
#include "norvo/session/company_records.h"
#include "records/DBPM.h"
#include "records/DBRE.h"
#include "records/DBRS.h"
#include "records/DBSN.h"
#include "records/TBQC.h"
#include "rules/evasion.h"
#include "rules/receipt.h"

namespace norvo::books {

// A fee together with the reason that its code points to. The INPS percentages stand with the
// reason and not with the fee, so their columns reach it through `reason`, and the notes are those
// of `head`.
struct ExportedFee {
    RecordView<DBPM::Stored> head;
    RecordView<TBQC::Stored> reason;
};

// The sum of the payee's and the firm's shares, worked out as the row is written: 100 and 200 give
// 300. The fields are template arguments, so that each pair makes a plain function that can stand
// in a constexpr table of columns.
template <const auto& of_payee, const auto& of_firm>
static void whole_contribution(JsonRow& out, const Exported<ExportedFee>& fee)
{
    out.dump_field_fixed(fee[of_payee].euro + fee[of_firm].euro);
}

// Values go out by position alone, in the order of these entries, so an entry that moves here
// moves in each row too. An entry more than the array's size doesn't compile.
inline constexpr std::array<ExportColumn<ExportedFee>, 45> fees {{
    {"@numrec", count},
    {"NumeroInterno", DBPM::number},
    {"DataDocumento", DBPM::document_date},
    {"NumeroDoc", DBPM::document},
    {"DataRegistrazione", DBPM::entered_on},
    {"DataPagamento", DBPM::paid_on},
    {"AnnoRiferimento", DBPM::reference_year},
    {"AnnoCertificazione", DBPM::year},
    {"ProtocolloIVA", DBPM::protocol},
    {"code_CausaleCompensiTerzi", DBPM::reason},
    {"code_Percipiente", DBPM::payee},
    {"NumeroRata", DBPM::instalment},
    {"NumeroRate", DBPM::instalments},
    {"Compenso", DBPM::gross},
    {"SpeseNonImponibili", DBPM::expenses},
    {"Imponibile", DBPM::taxable},
    {"NonImponibili", DBPM::not_taxable},
    {"code_AliquotaCompensiTerzi", DBPM::rate_code},
    {"ImportoRitenuta", DBPM::withholding},
    {"DaPagare", DBPM::to_pay},
    {"Pagato", DBPM::net_fee},
    {"val_RitTitImposta", DBPM::final_tax},
    {"NumeroBollettino", DBPM::slip},
    {"DataVersamento", DBPM::remitted_on},
    {"CodiceTributo", DBPM::tribute},
    {"NumIntVersamento", DBPM::remittance},
    {"val_GestINPS", DBPM::has_inps},
    {"val_GestINAIL", DBPM::has_inail},
    {"ImponibileINPS", DBPM::inps_taxable},
    {"ContributoINPS", whole_contribution<DBPM::inps_of_payee, DBPM::inps_of_firm>},
    {"ContributoINPSPerc", DBPM::inps_of_payee},
    {"ContributoINPSCI", DBPM::inps_of_firm},
    {"RitenutaENASARCO", DBPM::enasarco},
    {"ImponibileINAIL", DBPM::inail_taxable},
    {"ContributoINAIL", whole_contribution<DBPM::inail_of_payee, DBPM::inail_of_firm>},
    {"ContributoINAILPerc", DBPM::inail_of_payee},
    {"ContributoINAILCI", DBPM::inail_of_firm},
    {"PercImpINAIL", DBPM::inail_base_rate},
    {"PercImpINPS", of<&ExportedFee::reason>(TBQC::QCii)},
    {"PercContrINAIL", DBPM::inail_rate},
    {"PercContrINPS", of<&ExportedFee::reason>(TBQC::QCPI)},
    {"PercContrINPSCaricoPerc", of<&ExportedFee::reason>(TBQC::QCPP)},
    {"PercContrINAILCaricoPerc", DBPM::inail_share},
    {"code_Azienda", company},
    {"@notes", notes_of<&ExportedFee::head>},
}};

// DBPM holds both fees and remittances. Those that is_remittance() picks are left out here, and
// dump_DBPM_Versamenti() hands the same test to its cards, so a change to the test shifts records
// from one table to the other.
void dump_DBPM_Compensi(Export& run)
{
    run.table({.names = {"QX_CompensiTerzi", fees}, .shown = "Compensi a terzi"}, [&](Table& table) {
        table.each_record(DBPM::by_number, [&](const auto& fee) {
            if (!is_remittance(fee))
                table.add(fees, ExportedFee {fee, run.find(TBQC::by_code(fee[DBPM::reason]))});
        });
    });
}

inline constexpr std::array<ExportColumn<DBPM::Stored>, 10> remittances {{
    {"@numrec", count},
    {"NumeroInterno", DBPM::number},
    {"val_LuogoVersamento", less_one(DBPM::place)},
    {"val_TipoVersamento", less_one(DBPM::way)},
    {"MeseCorresponsione", DBPM::month},
    {"AnnoCorresponsione", DBPM::year},
    {"NumeroBollettino", DBPM::slip},
    {"DataVersamento", DBPM::remitted_on},
    {"code_Azienda", company},
    {"@notes", notes},
}};

// The row's number is its place among the rows written for this remittance, from 1, and not a
// stored one. Rows of receipts take theirs from the record instead.
inline constexpr std::array<ExportColumn<DBRE::Stored>, 6> remittance_rows {{
    {"NumeroRiga", count},
    {"code_CompensoTerzi", DBRE::fee},
    {"CodiceTributo", DBRE::tribute},
    {"code_Percipiente", DBRE::payee},
    {"Importo", DBRE::amount},
    {"Interessi", DBRE::interest},
}};

void dump_DBPM_Versamenti(Export& run)
{
    // "@rows" announces one nested array, so each record has to write just one, with the same
    // columns as are named here.
    run.table(
        {.names = {"QX_VersamentiRit", remittances, {{"@rows", {"QX_RigheVersamentiRit", remittance_rows}}}},
            .shown = "Versamenti compensi a terzi"},
        [](Table& table) {
            table.each_card<DBRE::Stored>(DBPM::by_number, is_remittance, [&](const auto& card) {
                // The nested rows are written after the head's own values, because they stand
                // behind them in the same array.
                table.add(
                    remittances, card.head, [&](JsonRow& out) { out.rows(remittance_rows, card.rows); });
            });
        });
}

inline constexpr std::array<ExportColumn<DBSN::Stored>, 13> receipts {{
    {"@numrec", count},
    {"NumeroInterno", DBSN::internal_number},
    {"NumeroScontrino", DBSN::number},
    {"NumeroOperatore", DBSN::cashier},
    {"DataScontrino", DBSN::date},
    {"OraEmissione", time(DBSN::time)},
    {"code_Cliente", DBSN::customer},
    {"code_Agente", DBSN::agent},
    {"code_MisuratoreFiscale",
        [](JsonRow& out, const auto& receipt) {
            // Padded to four digits and cut after the fourth: till 7 becomes "0007", and 12345
            // becomes "1234".
            out.dump_field_string(formatted("%04d", receipt[DBSN::till]).substr(0, 4));
        }},
    {"code_Sede", company},
    {"val_Movimentato",
        [](JsonRow& out, const auto& receipt) {
            // 1 up to and including the last final receipt, 0 after it: if that is 120, receipt
            // 120 gives 1 and 121 gives 0.
            out.dump_field_bin(receipt[DBSN::internal_number] <= company_status()[SYST::last_final_receipt]);
        }},
    {"code_Azienda", company},
    {"@notes", notes},
}};

// The cast checks nothing, so a stored number that no enumerator has comes through as it is.
// Whoever asks has to allow for it, as the column of the operation and added_by() do.
static rules::ReceiptRowKind kind_of(const auto& row)
{
    return static_cast<rules::ReceiptRowKind>(row[DBRS::kind]);
}

// The total of a receipt goes into the same nested array, so receipt_total must keep the same
// number of columns in the same order.
inline constexpr std::array<ExportColumn<DBRS::Stored>, 11> receipt_rows {{
    {"NumeroRiga", DBRS::row},
    {"val_OperazioneScontrino",
        [](JsonRow& out, const auto& row) {
            // The receiver's numbers lie one below the stored ones: a known 2 goes out as 1.
            // Whatever lies outside the range goes out as 0, just as a stored 1 does.
            const bool is_known = kind_of(row) > rules::ReceiptRowKind::none
                && kind_of(row) <= rules::ReceiptRowKind::void_of_last;
            out.dump_field_bin(is_known ? row[DBRS::kind] - 1 : 0);
        }},
    {"code_Articolo", DBRS::article},
    {"Quantita", DBRS::quantity},
    {"Importo", DBRS::value},
    {"Reparto", DBRS::department},
    {"PercentualeIVA", DBRS::vat_percentage},
    {"ImportoIVAEsclusa", DBRS::second_value},
    {"Sconto", empty},
    {"code_Lotto", empty},
    {"code_RigaOrdineCliente",
        [](JsonRow& out, const auto& row) {
            out.dump_field_string(
                row_of_order<rules::CustomerOrders>(row[DBRS::order], row[DBRS::order_row]));
        }},
}};

// The receiver's last row of a receipt.
struct ReceiptTotal {
    std::int32_t row;
    rules::Dec amount;
};
// Lines up with receipt_rows column by column. What a total has no value for is written as empty
// and not left out, or the amount would slip into another column.
inline constexpr std::array<ExportColumn<ReceiptTotal>, 11> receipt_total {{
    {"NumeroRiga", value<&ReceiptTotal::row>},
    {"val_OperazioneScontrino", constant<10>},
    {"code_Articolo", empty},
    {"Quantita", empty},
    {"Importo", value<&ReceiptTotal::amount>},
    {"Reparto", empty},
    {"PercentualeIVA", empty},
    {"ImportoIVAEsclusa", empty},
    {"Sconto", empty},
    {"code_Lotto", empty},
    {"code_RigaOrdineCliente", empty},
}};

// By how much a row raises the total; `before` is what the row before it did.
static rules::Dec added_by(const RecordView<DBRS::Stored>& row, const rules::Dec& before)
{
    using enum rules::ReceiptRowKind;
    const rules::Dec amount = row[DBRS::value].euro;
    // The sign comes from the kind of row and not from the stored value. There is no default: a
    // number without an enumerator passes the switch and ends at the return below it.
    switch (kind_of(row)) {
    case sale:
    case surcharge:
    case subtotal_surcharge:
        return amount;
    case taken_back:
    case void_of_article:
    case discount:
    case amount_off:
    case subtotal_discount:
    case subtotal_amount_off:
        return -amount;
    // Takes back the effect of the row before, whichever way it went: after a sale of 10 it gives
    // -10, after a discount of 2 it gives 2.
    case void_of_last:
        return -before;
    case none:
        break;
    }
    // Rows of no known kind leave the total alone. Their nothing also becomes the next row's
    // `before`, so a void that follows them takes nothing back.
    return {};
}

// Adds up the rows in their order, which matters because a void looks at the row before it. A sale
// of 10, a discount of 2 and a void of the last add 10, -2 and 2: the total is 10, in row 4.
// Without rows it is row 1 with nothing in it.
static ReceiptTotal total_of(const std::vector<Record<DBRS::Stored>>& rows)
{
    ReceiptTotal total {static_cast<std::int32_t>(rows.size()) + 1, {}};
    rules::Dec before;
    for (const auto& row : rows) {
        // `before` goes in as the last row's effect and comes out as this one's, so it has to be
        // replaced for each row, even one that adds nothing.
        before = added_by(row, before);
        total.amount = total.amount + before;
    }
    return total;
}

void dump_DBSN(Export& run)
{
    run.table({.names = {"QX_Scontrini", receipts, {{"@rows", {"QX_RigheScontrini", receipt_rows}}}},
                  .shown = "Scontrini"},
        [](Table& table) {
            table.each_card<DBRS::Stored>(DBSN::by_internal_number, [&](const auto& card) {
                table.add(receipts, card.head, [&](JsonRow& out) {
                    // Written by hand because two tables of columns share one array. The total
                    // counts as a row in the index too: a receipt of three rows adds four.
                    out.rows(on_lines, [&](JsonRows& rows) {
                        for (const auto& row : card.rows)
                            rows.add(receipt_rows, row);
                        // Stands outside the loop, so a receipt without rows still gets its total.
                        rows.add(receipt_total, total_of(card.rows));
                    });
                });
            });
        });
}

}
