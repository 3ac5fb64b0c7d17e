// The status of each company's archive: last numbers, VAT amounts, options.
#include "kt4/base/text.h"
#include "norvo/exchange/books/tables.h"
#include "norvo/session/company_codes.h"
#include "norvo/session/company_records.h"
#include "norvo/session/sharing.h"
#include "records/DBPE.h"
#include "records/SYST.h"
#include "records/TBUT.h"

namespace norvo::books {

// The receiver fills in what stands behind the dollar signs.
static constexpr std::string_view declaration_of_intent
    = "Non imponibile IVA ai sensi dell'art. 8 D.P.R. 633/1972 come da vs. dichiarazione di intento "
      "per l'anno $QX_ClientiFornitori.DataDichIntento:y. Nr. attribuito dal dichiarante: "
      "$QX_ClientiFornitori.NumeroDichIntentoDich prot. $QX_ClientiFornitori.ProtocolloDichIntento - "
      "Nr. attribuito dal fornitore: $QX_ClientiFornitori.NumeroDichIntentoAss";

// A list whose entries up to `last` the receiver counts from 0.
template <const Number<SYST::Stored>& field, int last>
static void less_one_up_to(JsonRow& out, const Exported<SYST::Stored>& status)
{
    // The field is a template argument, so each use is a plain function without captured state and
    // can stand directly in the list of columns.
    const std::int32_t place = status[field];
    // Values outside 1 to `last` fall back to 0, which is also what the first entry gives. With
    // `last` 5, a stored 1 becomes 0 and 5 becomes 4, while 0 and 6 both become 0.
    out.dump_field_bin(place >= 1 && place <= last ? place - 1 : 0);
}

// The receiver's number for each of our values, given in pairs; `otherwise` for all others.
template <const Number<SYST::Stored>& field, int otherwise, int... pairs>
static void chosen(JsonRow& out, const Exported<SYST::Stored>& status)
{
    // The numbers alternate between ours and the receiver's, so their count must be even: with an
    // odd count the loop below would read past the end. At least one pair is needed too, as the
    // array's type is deduced from them.
    constexpr std::array numbers {pairs...};
    // Set before the search, so it stays when no pair matches. For the proposed price, given as 0,
    // 2, 1, 3, 2, a stored 2 becomes 1, a stored 3 becomes 2 and everything else becomes 0.
    int number = otherwise;
    // Steps over whole pairs and doesn't stop at a match, so if one of our values were listed
    // twice, the later pair would win.
    for (std::size_t i = 0; i < numbers.size(); i += 2)
        number = status[field] == numbers[i] ? numbers[i + 1] : number;
    out.dump_field_bin(number);
}

// For whom companies share these archives, they count together.
static void last_payee(JsonRow& out, const Exported<SYST::Stored>& status)
{
    // The answer depends on the company's own setting for separate archives, so two companies in
    // the same run can take different branches here.
    const bool own = xx_is_separate_db(DBPE::code, status[SYST::separate_archives]);
    // A company with its own payees reports the counter in its status. The others report the one
    // in the common data, so they all give the same last number. Taking the status for them would
    // export a counter that isn't the one in use.
    out.dump_field_bin(own ? status[SYST::last_payee] : common_data()[CMMN::last_payee]);
}

// Used for the four parts of an order reference: internal number, progressive number, date and
// customer's number. The receiver gets no separate column for the general switch, so it has to be
// worked into each part.
template <const Bit<SYST::Stored>& part>
static void in_order_reference(JsonRow& out, const Exported<SYST::Stored>& status)
{
    // A part can still be stored as on while references to orders are off as a whole. It then goes
    // out as 0: with refers_to_order off and refers_by_date on, RifDataOrdine is 0.
    out.dump_field_bin(status[SYST::refers_to_order] && status[part]);
}

// Most columns copy a field of the status, but some don't. val_TipoContabilita and val_CalcoloPV
// are the reverse of their flags: a company that posts to accounts exports 0. The last customer or
// supplier, the last article, the separators and the digits of the account codes come from the
// get_current functions, and the company's bank comes from its company record. One flag,
// checks_tax_numbers, fills three columns, for fiscal documents, customer orders and supplier
// orders. Keep the array's size in step with the list: more than 165 entries don't compile.
inline constexpr std::array<ExportColumn<SYST::Stored>, 165> archive_status {{
    {"@numrec", count},
    {"code_Valuta", euro},
    {"AutoAccordiQuadro", constant<0>},
    {"AutoBancheAzienda", constant<0>},
    {"AutoTitoliDeposito", constant<0>},
    {"AutoCategorieCespiti", constant<0>},
    {"AutoMagazzini", constant<0>},
    {"AutoMisuratoriFiscali", constant<0>},
    {"AutoTipologieDocumenti", constant<0>},
    {"AutoRegistriIVA", constant<0>},
    {"val_TipoContabilita",
        [](JsonRow& out, const auto& status) { out.dump_field_bin(!status[SYST::posts_to_accounts]); }},
    {"AutoEsercizi", constant<0>},
    {"AutoLotti", constant<1>},
    {"GestioneCaricoLotti", SYST::lots_on_loads},
    {"DataGestioneLottiCarico", SYST::LGID},
    {"GestioneScaricoLotti", SYST::lots_on_unloads},
    {"DataGestioneLottiScarico", SYST::SLGD},
    {"LastPrimaNota", SYST::last_entry},
    {"DataUltimaRegistrazione", SYST::entry_date},
    {"DataUltimaRegBollato", SYST::journal_printed_to},
    {"UltNumPagDefinitiva", SYST::last_journal_page},
    {"LastPartiteAperte", SYST::last_open_item},
    {"DataUltRipresaPA", SYST::DUPA},
    {"UltimoNumCespite1", SYST::last_asset},
    {"UltimoNumCespite2", SYST::last_asset_next_year},
    {"UltimaPagBeniAmm", SYST::last_asset_page},
    {"AnnoIVAInCorso", SYST::vat_year},
    {"ImportoMinimoIVA", SYST::least_vat_payment},
    {"CredIVAPeriodo", SYST::period_credit},
    {"CredIVAAnnuale", SYST::CAVI},
    {"CredIVAAnnualeSucc", SYST::next_year_credit},
    {"ImportoAccDicembre", SYST::december_advance},
    {"PercPenaleIVATrim", SYST::quarterly_interest},
    {"DataUltimaLiquidazione", SYST::settled_to},
    {"LastModelliIVA", SYST::last_vat_return},
    {"LastLiquidazioniIVA", SYST::last_settlement},
    {"UltimoNumProgrIVA", SYST::last_vat_progressive},
    {"UltimoNumProgrIVASucc", SYST::last_vat_progressive_next_year},
    {"LastIVADifferita", SYST::last_deferred_vat},
    {"ImportoIVADiffPeriodo", SYST::sales_deferred_in_period},
    {"ImportoIVAEsigPeriodo", SYST::sales_due_in_period},
    {"ImportoIVADiffProgr", SYST::sales_deferred},
    {"ImportoIVADiffProgrSucc", SYST::sales_deferred_next_year},
    {"ImportoIVACredDiffPer", SYST::purchases_deferred_in_period},
    {"ImportoIVACredEsigPer", SYST::purchases_due_in_period},
    {"ImportoIVACredDiffProgr", SYST::purchases_deferred},
    {"ImportoIVACredDiffProgrSucc", SYST::purchases_deferred_next_year},
    {"CreditoIVACompensazioni", SYST::IDCT},
    {"CreditoIVAUtilTributi", SYST::IUCL},
    {"CreditoIVACompLiq", SYST::IUCT},
    {"AnnoElenchiIVA", SYST::vat_lists_year},
    {"DataAggElenchi", SYST::vat_lists_updated},
    {"DataFineAnalisiElenchi", SYST::vat_lists_analysed},
    {"ImportoCorrVentPer", SYST::apportioned_in_period},
    {"ImportoCorrVentAnno", SYST::apportioned_in_year},
    {"ImportoIVACorrVentPer", SYST::apportioned_period_vat},
    {"ImportoCorrVentAnnoSucc", SYST::apportioned_next_year},
    {"LastCaricoScarico", SYST::last_movement},
    {"DataCarScaDef", SYST::movements_final_to},
    {"UltimoAnnoInv", SYST::last_inventory_year},
    {"LastDocumentiFiscali", SYST::last_document},
    {"LastClassiSconto", SYST::last_discount_class},
    {"DataUltimoAggProvv", SYST::commissions_updated},
    {"LastProvvigioni", SYST::last_commission},
    {"DataUltStampaProvv", SYST::commissions_printed},
    {"LastEffetti", SYST::last_bill},
    {"DataUltimoEffetto", SYST::last_bill_date},
    {"LastOrdiniClienti", SYST::last_customer_order},
    {"LastPreventivi", SYST::last_quote},
    {"DataUltimoOrdCliente", SYST::last_customer_order_date},
    {"LastOrdiniFornitori", SYST::last_supplier_order},
    {"DataUltimoOrdFornitore", SYST::last_supplier_order_date},
    {"LastScontrini", SYST::last_receipt},
    {"NumScontrinoDef", SYST::last_final_receipt},
    {"NumScontrinoEmesso", SYST::last_issued_receipt},
    {"DataUltScontrinoEmesso", SYST::last_receipt_date},
    {"DataUltimoMovCentriCosto", SYST::last_centre_movement_date},
    {"LastRipartCentriCosto", SYST::last_distribution},
    {"LastMovimentiCentriCosto", SYST::last_centre_movement},
    {"DataInizioGestCentriCosto", SYST::RCGI},
    {"LastAggrCentriCosto", SYST::last_aggregation},
    {"LastMovimentiLotti", SYST::last_lot_movement},
    {"DataUltCessIntrastat", SYST::intrastat_sales_to},
    {"DataUltAcqIntrastat", SYST::intrastat_purchases_to},
    {"val_NumDecimaliQta", SYST::quantity_decimals},
    {"val_Valori", SYST::euro_decimals},
    {"val_ValoriUnitari", SYST::euro_price_decimals},
    {"SimboloValuta", [](JsonRow& out, const auto&) { out.dump_field_string(from_utf8("€")); }},
    {"LastAccordiQuadro", SYST::last_agreement},
    {"LastClientiFornitori", [](JsonRow& out, const auto&) { out.dump_field_bin(get_current_hULFO()); }},
    {"LastArticoli", [](JsonRow& out, const auto&) { out.dump_field_bin(get_current_hULMG()); }},
    {"LastPercipienti", last_payee},
    {"LastLotti", SYST::last_lot},
    {"GiornoFissoScadenza", SYST::fixed_due_day},
    {"GirocPortEffetti", SYST::transfers_bills},
    {"SottocontoBanca", SYST::bank_subaccount},
    {"ChiusuraFatture", SYST::closes_invoices},
    {"SeparatoriSchede", [](JsonRow& out, const auto&) { out.dump_field_bin(get_current_hSEAU()); }},
    {"val_CifreMastro", [](JsonRow& out, const auto&) { out.dump_field_bin(get_current_hNMAS()); }},
    {"val_CifreConto", [](JsonRow& out, const auto&) { out.dump_field_bin(get_current_hNCON()); }},
    {"PassContabilita", SYST::posting_to_accounts},
    {"GestCentriCosto", SYST::cost_centres},
    {"AvvertimentoCDC", SYST::warns_of_cost_centres},
    {"Barcode", SYST::uses_barcodes},
    {"CodiceArticolo", SYST::article_code_is_ean13},
    {"CodiceAlternativo", SYST::other_code_is_ean13},
    {"AltezzaImgWeb", constant<320>},
    {"LarghezzaImgWeb", constant<240>},
    {"ArrotPrezzoVendita", SYST::sale_prices_to_step},
    {"ArrotAlle", SYST::price_step},
    {"ArrotPrezzoIVAInclusa", SYST::prices_with_vat_to_step},
    {"StampaDescAgg", SYST::prints_descriptions},
    {"AggPrezzoAcquisto", SYST::updates_purchase_price},
    {"CodArtFornCodAlt", SYST::supplier_code_option},
    {"AggListini", SYST::updates_price_lists},
    {"AggPrezzoVendita", SYST::updates_sale_price},
    {"DescrPadre", SYST::kit_description},
    {"PrezziFissiKit", SYST::fixed_kit_prices},
    {"val_CalcoloPV",
        [](JsonRow& out, const auto& status) { out.dump_field_bin(!status[SYST::markup_on_cost]); }},
    {"code_InsDocFiscale", SYST::proposed_document_type},
    {"VerificaCFPIVADocFisc", SYST::checks_tax_numbers},
    {"CalcSottQta", SYST::quantity_subtotals},
    {"CalcPesoColli", SYST::calculates_weight},
    {"val_AgenteAbbinato", chosen<SYST::agent_choice, 1, SYST::agent_of_article, 2>},
    {"AddebitoSpeseAliquota",
        [](JsonRow& out, const auto& status) {
            // The two flags become one number, and the order of the tests settles what happens
            // when both are set: the own rate wins and gives 3. The highest rate alone gives 2,
            // and neither gives 1, so the column is never 0.
            out.dump_field_bin(status[SYST::charges_at_own_rate] ? 3
                    : status[SYST::charges_at_highest_rate]      ? 2
                                                                 : 1);
        }},
    {"val_TipoCalcoloProvv", less_one_up_to<SYST::commission_calculation, 5>},
    {"code_AliquotaIVA", SYST::proposed_vat_rate},
    {"FidoAttiva", SYST::checks_credit},
    {"ConsolidaEffetti", SYST::joins_bills},
    {"AgenteDestino", SYST::agent_of_destination},
    {"val_ModoRichiamoOrdineC", chosen<SYST::customer_order_recall, 0, SYST::by_order_number, 1>},
    {"VerificaCFPIVAOrdCl", SYST::checks_tax_numbers},
    {"ConfermaOrdineOC", SYST::confirms_customer_orders},
    {"GiacenzeInEvasione", SYST::stock_in_delivery},
    {"ProponiTutteRighe", SYST::proposes_all_rows},
    {"ConsolidaRigheOC", SYST::joins_customer_order_rows},
    {"RifNumInterno", in_order_reference<SYST::refers_by_internal_number>},
    {"RifNumProgressivo", in_order_reference<SYST::refers_by_number>},
    {"RifDataOrdine", in_order_reference<SYST::refers_by_date>},
    {"RifOrdCliente", in_order_reference<SYST::refers_by_customer_number>},
    {"val_ModoRichiamoOrdineF", chosen<SYST::supplier_order_recall, 0, SYST::by_order_number, 1>},
    {"VerificaCFPIVAOrdForn", SYST::checks_tax_numbers},
    {"ConfermaOrdineOF", SYST::confirms_supplier_orders},
    {"ConsolidaRigheOF", SYST::joins_supplier_order_rows},
    {"val_TipoPrezzoProposto", chosen<SYST::proposed_price, 0, 2, 1, 3, 2>},
    {"val_TipoPrezzoCassa", less_one_up_to<SYST::till_price, 5>},
    {"code_Listino", list_number(SYST::till_price_list)},
    {"val_TipoCodiceCassa", less_one_up_to<SYST::till_code, 3>},
    {"DescrizioneEstesa", SYST::till_long_description},
    {"CodiciBilancia", SYST::till_scale_codes},
    {"NoScontrini", SYST::till_without_receipts},
    {"NormalizzaCodici", SYST::till_normalises_codes},
    {"LottiMatricole", SYST::lots_in_documents},
    {"LottiDocFisc",
        [](JsonRow& out, const auto& status) {
            // Read once as a plain number, because it's a set of bits and not a value to compare
            // as a whole.
            const std::int32_t bits = status[SYST::lot_printing];
            // The higher bit is tested first and hides the lower one: 4 and 6 both give 3, while 2
            // and 3 give 2. Bit 1 has no effect, so 0 and 1 both give 1.
            out.dump_field_bin(bits & 4 ? 3 : bits & 2 ? 2 : 1);
        }},
    {"ObbligoDataScadenza", SYST::lot_needs_expiry},
    {"ObbligoDataProduzione", SYST::lot_needs_production_date},
    {"EsistenzaLottoScarico", SYST::checks_lot_exists},
    {"ControlloDataScad", SYST::checks_lot_expiry},
    {"VerificaGiacenzaLotto", SYST::checks_lot_stock},
    {"RigheLottiDifferita", SYST::deferred_lot_rows},
    {"AddSpeseTrasporto",
        chosen<SYST::transport_charging, 1, SYST::transport_by_article, 2, SYST::transport_by_value, 3>},
    {"code_BancaAzienda",
        [](JsonRow& out, const auto&) { out.dump_field_string(company_record().characters(TBUT::UTBZ)); }},
    {"UltimoNumInvioFE", SYST::last_electronic_invoice},
    {"DichiarazioneIntento", [](JsonRow& out, const auto&) { out.dump_field_string(declaration_of_intent); }},
    {"code_Azienda", company},
}};

// Writes one line for each turn instead of walking through an archive, since a company has a
// single status. There is no code column, so code_Azienda tells whose line it is.
void insert_STATO_ARCHIVI(Export& run)
{
    // company_status() is called inside the callback, so the record is looked up anew in each
    // turn. Fetched once before each_turn, the same record would be written every time. The same
    // holds for the writers that ask company_record() or common_data(): they run while the line is
    // being added and so must find the right company in place. The first argument is 0 where
    // tables of a real archive pass that archive's code.
    run.table({.names = {"QX_StatoArchivi", archive_status},
                  .shown = "Stato Archivi",
                  .files = Files::one_a_turn,
                  .stops = Stops::never},
        [](Table& table) { table.each_turn(0, [&] { table.add(archive_status, company_status()); }); });
}

}
