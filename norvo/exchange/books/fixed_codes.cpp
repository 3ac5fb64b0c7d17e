// The accounts, reasons and codes that each company's postings take by themselves.
#include "norvo/exchange/books/tables.h"
#include "norvo/session/company_records.h"
#include "records/SYST.h"
#include "records/TBXF.h"

namespace norvo::books {

// Items of the balance sheet that the receiver hasn't been sent would refer to nothing.
static void put_if_exported(JsonRow& out, Export& run, std::string_view item)
{
    // The place in the list counts from 1 and 0 means that the code isn't there, so the number
    // itself serves as the answer: a code gathered second gives 2 and is written. The whole text
    // is compared as it comes, since dump_field_string() trims only what it writes. The codes must
    // have been gathered before this table is written, or each item would go out empty. Both
    // branches write exactly one value, which keeps the columns after it in their places.
    if (run.gathered.codice_cee_in_list(std::string(item)))
        out.dump_field_string(item);
    else
        out.dump_field_empty();
}

// A column for an item of the balance sheet that the TBXF record holds. The field is a template
// argument, so that each use is a function of its own that fits into the constexpr table below;
// only text fields of TBXF can be given. A new item belongs in the table through this and not as a
// bare field, or it would go out even where the receiver doesn't have it.
template <const Text<TBXF::Stored>& item>
static void exported_item(JsonRow& out, const Exported<TBXF::Stored>& from)
{
    put_if_exported(out, from.run, from.characters(item));
}

// One row carries the columns of two tables: names without a prefix belong to the table's own,
// those that begin with "QX_CodiciFissi2." say so themselves. The order of the entries is the
// order of the values in the row, so names and fields must move together. Numbered fields don't
// all follow their columns' numbers: code_AcquistiCorr10 is read from COM0, after COM1 to COM9 for
// the first nine.
inline constexpr std::array<ExportColumn<TBXF::Stored>, 93> fixed_codes {{
    {"@numrec", count},
    {"code_ClienteRiep1", TBXF::FXC1},
    {"code_ClienteRiep2", TBXF::FXC2},
    {"code_ClienteRiep3", TBXF::FXC3},
    {"code_ClienteRiep4", TBXF::FXC4},
    {"code_ClienteRiep5", TBXF::FXC5},
    {"code_FornitoreRiep1", TBXF::FXF1},
    {"code_FornitoreRiep2", TBXF::FXF2},
    {"code_FornitoreRiep3", TBXF::FXF3},
    {"code_FornitoreRiep4", TBXF::FXF4},
    {"code_FornitoreRiep5", TBXF::FXF5},
    {"code_SottocontoIVAVendite", TBXF::sales_vat},
    {"code_SottocontoIVAAcquisti", TBXF::purchases_vat},
    {"code_SottIVACorrispettivi", TBXF::takings_vat},
    {"code_SottIVASospensione", TBXF::deferred_vat},
    {"code_SottIVAVendIntraCEE", TBXF::intra_eu_sales_vat},
    {"code_SottIVAAcqIntraCEE", TBXF::intra_eu_purchases_vat},
    {"code_SottIVASplitPay", TBXF::split_payment_vat},
    {"code_SottCassaCorr", TBXF::takings_cash},
    {"code_SottIncassoAuto", TBXF::receipts_account},
    {"code_SottAbbuoniAttivi", TBXF::FXAA},
    {"code_SottAbbuoniPassivi", TBXF::FXAP},
    {"code_SottStatoPatrimoniale", TBXF::FXSP},
    {"code_SottProfittiPerdite", TBXF::FXPP},
    {"code_SottUtile", TBXF::FXUT},
    {"code_SottPerdita", TBXF::FXPE},
    {"code_CausRegIntegrativa", TBXF::intra_eu_reason},
    {"code_ClienteCEE", TBXF::intra_eu_customer},
    {"code_FornitoreDogana", TBXF::FXDO},
    {"code_CausIncasso", TBXF::takings_receipt_reason},
    {"code_CausAbbuoniAttivi", TBXF::FXCA},
    {"code_CausAbbuoniPassivi", TBXF::FXCP},
    {"code_CausChiusPatr", TBXF::balance_closing_reason},
    {"code_CausChiusProfittiPerdite", TBXF::income_closing_reason},
    {"code_CausApertura", TBXF::opening_reason},
    {"code_CausRisultEsercizio", TBXF::result_reason},
    {"code_RaggrCEEAttivita", exported_item<TBXF::assets_group>},
    {"code_RaggrCEEPassivita", exported_item<TBXF::liabilities_group>},
    {"code_RaggrCEERiserve", exported_item<TBXF::reserves_group>},
    {"code_RaggrCEEProvStr",
        [](JsonRow& out, const auto& from) {
            // This group stands in the company's status and not in the TBXF record, so
            // exported_item() can't fetch it. The same test applies: a group that hasn't been
            // gathered goes out as "".
            put_if_exported(out, from.run, company_status().characters(SYST::extraordinary_income_group));
        }},
    {"QX_CodiciFissi2.code_SottSpeseImb", TBXF::FXSI},
    {"QX_CodiciFissi2.code_SottSpeseTrap", TBXF::FXST},
    {"QX_CodiciFissi2.code_SottSpeseBolli", TBXF::FXSB},
    {"QX_CodiciFissi2.code_SottSpeseIncasso", TBXF::FXIN},
    {"QX_CodiciFissi2.code_SottSpeseVarie", TBXF::FXSV},
    {"QX_CodiciFissi2.code_SottCassaAut", TBXF::FXVC},
    {"QX_CodiciFissi2.code_SottGirocRB", TBXF::FXRB},
    {"QX_CodiciFissi2.code_SottGirocTratte", TBXF::FXTR},
    {"QX_CodiciFissi2.code_SottGirocRID", TBXF::FXRD},
    {"QX_CodiciFissi2.PercMinAmm", TBXF::least_depreciation},
    {"QX_CodiciFissi2.code_CausAmmNormale", TBXF::ordinary_depreciation_reason},
    {"QX_CodiciFissi2.code_CausAmmAnticipato", TBXF::advanced_depreciation_reason},
    {"QX_CodiciFissi2.code_CausAmmAccelerato", TBXF::accelerated_depreciation_reason},
    {"QX_CodiciFissi2.code_CausVendCorrVent", TBXF::apportioned_takings_reason},
    {"QX_CodiciFissi2.code_AcquistiCorr1", TBXF::COM1},
    {"QX_CodiciFissi2.code_AcquistiCorr2", TBXF::COM2},
    {"QX_CodiciFissi2.code_AcquistiCorr3", TBXF::COM3},
    {"QX_CodiciFissi2.code_AcquistiCorr4", TBXF::COM4},
    {"QX_CodiciFissi2.code_AcquistiCorr5", TBXF::COM5},
    {"QX_CodiciFissi2.code_AcquistiCorr6", TBXF::COM6},
    {"QX_CodiciFissi2.code_AcquistiCorr7", TBXF::COM7},
    {"QX_CodiciFissi2.code_AcquistiCorr8", TBXF::COM8},
    {"QX_CodiciFissi2.code_AcquistiCorr9", TBXF::COM9},
    {"QX_CodiciFissi2.code_AcquistiCorr10", TBXF::COM0},
    {"QX_CodiciFissi2.code_CausMagCGIPropria", TBXF::FXZP},
    {"QX_CodiciFissi2.code_CausMagCGITerzi", TBXF::FXZT},
    {"QX_CodiciFissi2.code_CausMagCaricoRettifica", TBXF::loading_correction_reason},
    {"QX_CodiciFissi2.code_CausMagScaricoRettifica", TBXF::unloading_correction_reason},
    {"QX_CodiciFissi2.code_CausIncAut", TBXF::FXPA},
    {"QX_CodiciFissi2.code_CausGirTratRB", TBXF::FXGC},
    {"QX_CodiciFissi2.code_AliquotaArt15", TBXF::excluded_vat_rate},
    {"QX_CodiciFissi2.code_CausGirRID", TBXF::direct_debit_reason},
    {"QX_CodiciFissi2.SpeseIncRB", TBXF::bank_receipt_charge},
    {"QX_CodiciFissi2.SpeseIncTratte", TBXF::draft_charge},
    {"QX_CodiciFissi2.SpeseBolliTratte", TBXF::draft_duty_per_mille},
    {"QX_CodiciFissi2.code_CausInsoluti", TBXF::SECC},
    {"QX_CodiciFissi2.SpeseIncassoRID", TBXF::direct_debit_charge},
    {"QX_CodiciFissi2.code_CausOrdFornit", TBXF::supplier_order_reason},
    {"QX_CodiciFissi2.code_ClienteVendita", TBXF::FXCR},
    {"QX_CodiciFissi2.code_CausVendBanco", TBXF::FXVE},
    {"QX_CodiciFissi2.code_CausResiBanco", TBXF::FXRE},
    {"QX_CodiciFissi2.code_RipartCosto", TBXF::cost_distribution},
    {"QX_CodiciFissi2.code_RipartRicavo", TBXF::revenue_distribution},
    {"QX_CodiciFissi2.code_SottPagNoBon", TBXF::non_transfer_account},
    {"QX_CodiciFissi2.code_CausPagamenti", TBXF::payment_reason},
    {"QX_CodiciFissi2.code_CausCommissioni", TBXF::bank_fee_reason},
    {"QX_CodiciFissi2.code_SottCommissioni", TBXF::bank_fee_account},
    {"QX_CodiciFissi2.code_CausRevCharge", TBXF::reverse_charge_reason},
    {"QX_CodiciFissi2.code_ClienteRevCharge", TBXF::reverse_charge_customer},
    {"QX_CodiciFissi2.code_CausAutofattura", TBXF::self_invoice_reason},
    {"QX_CodiciFissi2.code_ClienteAutofattura", TBXF::self_invoice_customer},
    {"QX_CodiciFissi2.code_CausEsig12Mesi", TBXF::due_in_12_months_reason},
    {"code_Azienda", company},
}};

// Writes a single row each time each_turn() calls back, without going through records. Neither
// norvo::fixed_codes() nor company_status() is told which company is meant, so both have to be
// asked within the turn, as the row is written, and not once ahead of it.
void new_dump_CODICI_FISSI(Export& run)
{
    // `norvo::` is needed before fixed_codes(): within norvo::books the bare name means the table
    // of columns, which hides the function that fetches the record. The designated members have to
    // stay in the order in which their struct declares them, or this doesn't compile.
    run.table({.names = {"QX_CodiciFissi1", fixed_codes},
                  .shown = "Codici Fissi (sk)",
                  .files = Files::one_a_turn,
                  .stops = Stops::never},
        [](Table& table) { table.each_turn(0, [&] { table.add(fixed_codes, norvo::fixed_codes()); }); });
}

}
