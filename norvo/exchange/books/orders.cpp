// Orders of customers and to suppliers.
#include "norvo/exchange/books/tables.h"
#include "norvo/exchange/books/trade_columns.h"
#include "norvo/orders/order.h"
#include "norvo/session/program_options.h"

#include <set>

namespace norvo::books {

// ---- What both kinds share

template <class Side> struct ExportedOrder {
    // The record as stored. The columns that name a field of the order read it from here, while
    // those written with value<> read the members below.
    RecordView<typename Side::Head> head;
    // That of the party of the order. The columns for the nation of a destination, or of whoever
    // is invoiced, are filled from this same number.
    std::int32_t nation = 0;
    // These three are filled by exported, from the lines of the VAT summary. They stay at their
    // default when the summary has no lines.
    rules::Dec taxable;
    rules::Dec vat;
    rules::Dec total;
};

// Of an order that came in with more VAT codes than it can have.
template <class Side> static rules::Totals totals_of_first_codes(OrderOf<Side> order)
{
    // The codes kept so far, in the order in which the rows bring them. The order comes as a
    // parameter by value, since codes and expenses are overwritten here while the caller still has
    // rows to write.
    std::set<std::string> codes;
    for (auto& row : order.rows) {
        // Works on the bytes of the row itself, which is why the loop takes rows by reference: a
        // code set below has to be seen by the trade made after the loop.
        const TradeRow typed(Side::fields.row, row.bytes());
        const std::string code = typed[&OfRow::vat_code];
        // A new code is kept while there is room, and one that was kept already always passes. If
        // the limit were three, rows with 22, 10, 4, 5 and 22 would lose only the 5. An empty code
        // on a row takes up a place like any other.
        if (codes.size() < rules::most_vat_codes || codes.contains(code))
            codes.insert(code);
        else
            typed.set(&OfRow::vat_code, "");
    }
    // Made after the loop, so that it is built on the rows with their surplus codes blanked.
    OrderTrade<Side> trade(order);
    rules::Totals totals;
    // First with the expenses, since they belong in the totals whenever the codes still leave room
    // for them.
    if (_upd_Castle_and_Tot(trade, totals).ok())
        return totals;
    // The second try gives up the four expenses, so the totals that come of it are those of the
    // rows alone.
    for (const auto& expense :  // they want one more
        {&OfHead::packing, &OfHead::transport, &OfHead::collection, &OfHead::other_expenses})
        trade.head.set(expense, {});
    // No third try: the totals are returned as they are, even if this one fails too, and the order
    // still goes out.
    ignore(_upd_Castle_and_Tot(trade, totals), "then its terms or rates are damaged, which is told");
    return totals;
}

// Worked out anew: only what the rows and the expenses are worth, without advances and stamps.
template <class Side> static ExportedOrder<Side> exported(Export& run, OrderOf<Side>& order)
{
    // Built on the order of the caller, which is why that comes as a reference that can be
    // changed.
    OrderTrade<Side> trade(order);
    // Has to be set before the totals are worked out, as they are made through this trade. It
    // follows the order: set if it is confirmed, not set if it is still open to change.
    trade.keeps_rates = order.head[Side::confirmed];
    rules::Totals totals;
    // Never used by name: it works by being alive, until the function returns. It has to stand
    // before the first calculation so that it covers that one and the second try as well.
    const database::NamesDamage by_their_tables;  // VAT codes, terms and reasons are exported too
    // The usual way takes the order as it is. Only if that fails are codes dropped, so an order
    // within the limit keeps every one of them.
    if (!_upd_Castle_and_Tot(trade, totals).ok())
        totals = totals_of_first_codes<Side>(order);
    // The totals aren't given here and start at their defaults, for the loop below to add to.
    ExportedOrder<Side> made {order.head, nation_of(run, order.head.characters(Side::party))};
    // Adds up the VAT that was worked out for each line and doesn't reckon it again on the sum, so
    // roundings stay as in the summary. Lines of 100 with 22 and of 50 with 5 give 150 taxable, 27
    // VAT and a total of 177.
    for (const rules::VatLine& line : totals.summary.lines) {
        made.taxable = made.taxable + line.taxable.euro;
        made.vat = made.vat + line.vat.euro;
    }
    // Taken from the two sums, so the three figures that go out always agree with one another.
    made.total = made.taxable + made.vat;
    return made;
}

template <class Side> static void state_of_order(JsonRow& out, const Exported<ExportedOrder<Side>>& order)
{
    // Asked from the furthest state back, since an order can carry several of the marks: one both
    // confirmed and partly evaded gives 2. Without any mark it is 0. Asking for confirmed first
    // would hide the later states.
    out.dump_field_bin(order[Side::fully_evaded] ? 3
            : order[Side::partly_evaded]         ? 2
            : order[Side::confirmed]             ? 1
                                                 : 0);
}

template <class Side> static void state_of_row(JsonRow& out, const Exported<typename Side::Row>& row)
{
    // The scale is shorter than that of the order, as a row has no state for confirmed: fully
    // evaded is 2 here but 3 there.
    out.dump_field_bin(row[Side::row_fully_evaded] ? 2 : row[Side::row_partly_evaded] ? 1 : 0);
}

// Many columns below depend on this, so one option changes the meaning of several fields at once,
// for orders of customers and to suppliers.
static bool by_reseller()
{
    return is_on(program_option::reseller);
}

// ---- Of customers

using CustomerOrder = ExportedOrder<Selling>;

// The reseller keeps other things in some fields, and writes them under names of their own.
template <const Text<DBOR::Stored>& field> static void resellers(JsonRow& out, const auto& order)
{
    // For everyone else the field is still written, but empty, so the set of names is the same for
    // all.
    out.dump_field_string(by_reseller() ? order.characters(field) : "");
}
template <const TypedField<DBOR::Stored, bool>& field> static void resellers(JsonRow& out, const auto& order)
{
    // For a mark, what the others get is false, whatever their field holds.
    out.dump_field_bin(by_reseller() && order[field]);
}
template <const Text<DBOR::Stored>& his, const Text<DBOR::Stored>& others>
static void resellers_or(JsonRow& out, const auto& order)
{
    // Unlike the two above, this never leaves the field empty by rule: each side has a source of
    // its own for the same name.
    out.dump_field_string(order.characters(by_reseller() ? his : others));
}

static bool has_address_for_mail(const Exported<CustomerOrder>& order)
{
    // An "@" anywhere in the remarks is enough, and then the whole text counts as the address.
    // Note and Email both ask this, so that the remarks go to one of them and not to both.
    return by_reseller() && order.characters(DBOR::remarks).find('@') != std::string_view::npos;
}

// Some fields feed two columns, so look for every use before changing one. The contact goes to
// RifAggiuntivo1, but for the reseller to Referente. The telephone goes to Ticket, but for him to
// Telefono. Both review marks, the second review date and the volume go out under their usual
// names for everyone, and for him under a second name as well.
inline constexpr std::array<ExportColumn<CustomerOrder>, 110> customer_orders {{
    {"@numrec", count},
    {"NumeroInterno", DBOR::internal_number},
    {"code_Tipologia", DBOR::type},
    {"code_TipologiaDF", DBOR::evasion_type},
    {"val_Stato", state_of_order<Selling>},
    {"NumeroProgressivo", DBOR::number},
    {"Suffisso", DBOR::suffix},
    {"DataOrdine", DBOR::date},
    {"code_Cliente", DBOR::party},
    {"RagioneSociale", two_lines(DBOR::name, DBOR::more_name)},
    {"Indirizzo", DBOR::address},
    {"Localita", DBOR::town},
    {"CAP", DBOR::postcode},
    {"val_Nazione", value<&CustomerOrder::nation>},
    {"Provincia", DBOR::province},
    {"PartitaIVA", DBOR::vat_number},
    {"code_Indirizzo", DBOR::destination},
    {"RagSoc_Dest", two_lines(DBOR::destination_name, DBOR::destination_more_name)},
    {"Indirizzo_Dest", DBOR::destination_address},
    {"Localita_Dest", DBOR::destination_town},
    {"CAP_Dest", DBOR::destination_postcode},
    {"Provincia_Dest", DBOR::destination_province},
    {"val_NazioneDest", value<&CustomerOrder::nation>},
    {"ScontoGlobale", DBOR::discount},
    {"val_AddSpese", DBOR::charges_expenses},
    {"code_Listino", list_number(DBOR::price_list)},
    {"code_Agente", DBOR::agent},
    {"RiferimentoOrdine", DBOR::their_reference},
    {"code_CondizionePagamento", DBOR::payment},
    {"code_Banca", DBOR::bank},
    {"code_BancaAzienda", DBOR::our_bank},
    {"val_RaggruppamentoDdT", DBOR::groups_notes},
    {"val_DdTFatturare", DBOR::to_invoice},
    {"code_CondizioneConsegna", DBOR::delivery_terms},
    {"AspettoBeni", DBOR::appearance},
    {"NumeroColli", DBOR::parcels},
    {"Peso", DBOR::weight},
    {"Volume", DBOR::volume},
    {"val_AddettoTrasporto", carried_by<DBOR::carried_by>},
    {"code_Vettore1", DBOR::carrier},
    {"code_Vettore2", DBOR::second_carrier},
    {"SpeseImballo", DBOR::packing},
    {"SpeseTrasporto", DBOR::transport},
    {"SpeseIncasso", DBOR::collection},
    {"SpeseVarie", DBOR::other_expenses},
    {"SpeseBolli", DBOR::stamps},
    {"code_CausaleMagazzino", DBOR::causal},
    {"CausaleTrasporto", DBOR::transport_reason},
    {"code_TitDepEntrata", deposit<DBOR::to_warehouse, DBOR::to_deposit>},
    {"code_TitDepUscita", deposit<DBOR::from_warehouse, DBOR::from_deposit, first_deposit>},
    {"Note",
        [](JsonRow& out, const auto& order) {
            // When the remarks hold an address they go to Email, and the note is taken from
            // more_reference, which RifAggiuntivo2 writes too. In all other cases the note is the
            // remarks.
            out.dump_field_string(
                order.characters(has_address_for_mail(order) ? DBOR::more_reference : DBOR::remarks));
        }},
    {"RifAggiuntivo1", resellers_or<DBOR::corrective_actions, DBOR::contact>},
    {"RifAggiuntivo2", DBOR::more_reference},
    {"RifTracciabilita", DBOR::traceability},
    {"Ticket", resellers_or<DBOR::ticket, DBOR::telephone>},
    {"code_Valuta", currency(DBOR::currency)},
    {"DataCambio", DBOR::date},
    {"CoefficienteCambio", rate(DBOR::exchange_rate)},
    {"val_EvasParziale", DBOR::partial_evasion},
    {"val_TipoEvasione", yes(DBOR::evasion)},
    {"DataPrevConsegna", DBOR::delivery_date},
    {"DataPrevInstallazione", DBOR::installation_date},
    {"DataProtCliente", DBOR::their_protocol_date},
    {"QtaObsoleti", DBOR::obsolete_quantity},
    {"val_RaggrupOrdini", DBOR::groups_orders},
    {"code_CausContabile", DBOR::reason},
    {"AnNumDocPA", DBOR::public_document},
    {"NIFattAcconto", within(DBOR::advance[0], DBOR::Advance::document)},
    {"NFattAcconto", within(DBOR::advance[0], DBOR::Advance::number)},
    {"SuffAcconto", within(DBOR::advance[0], DBOR::Advance::suffix)},
    {"DataAcconto", within(DBOR::advance[0], DBOR::Advance::date)},
    {"ImponibileAcconto", within(DBOR::advance[0], DBOR::Advance::taxable)},
    {"code_AliqAcconto1", within(DBOR::advance[0], DBOR::Advance::vat_code)},
    {"IVAAcconto", within(DBOR::advance[0], DBOR::Advance::vat)},
    {"NIFattAcconto2", within(DBOR::advance[1], DBOR::Advance::document)},
    {"NFattAcconto2", within(DBOR::advance[1], DBOR::Advance::number)},
    {"SuffAcconto2", within(DBOR::advance[1], DBOR::Advance::suffix)},
    {"DataAcconto2", within(DBOR::advance[1], DBOR::Advance::date)},
    {"ImponibileAcconto2", within(DBOR::advance[1], DBOR::Advance::taxable)},
    {"code_AliqAcconto2", within(DBOR::advance[1], DBOR::Advance::vat_code)},
    {"IVAAcconto2", within(DBOR::advance[1], DBOR::Advance::vat)},
    {"DataRiesameISO", DBOR::review_date},
    {"val_EsitoRiesame", DBOR::review_passed},
    {"AzioniCorrettive", DBOR::corrective_actions},
    {"DataRiesameISO2", DBOR::second_review_date},
    {"val_EsitoRiesame2", DBOR::second_review_passed},
    {"RiferimentoWeb",
        [](JsonRow& out, const auto& order) {
            constexpr std::size_t letters_there = 16;
            // Text of 16 characters or fewer goes out whole, and of 20 the last four are dropped.
            // An empty reference is fine too, as substr takes position 0 of an empty text.
            out.dump_field_string(order.characters(DBOR::web_reference).substr(0, letters_there));
        }},
    {"val_NotaVariazAP", DBOR::public_variation},
    {"PercRitenuta", DBOR::withholding_rate},
    {"ImportoRitenuta", DBOR::withholding},
    {"Caparra", DBOR::down_payment},
    {"Contrassegno", DBOR::cash_on_delivery},
    {"val_StatoFido", credit_state<DBOR::credit_state>},
    {"val_IntraCEE", DBOR::intra_eu},
    {"code_AccordoQuadro", DBOR::agreement},
    {"val_ModalitaTrasporto", less_one(DBOR::transport_mode)},
    {"TotaleImponibile", value<&CustomerOrder::taxable>},
    {"TotaleIVA", value<&CustomerOrder::vat>},
    {"TotaleDocumento", value<&CustomerOrder::total>},
    {"NumIntOrdForn",
        [](JsonRow& out, const auto& order) {
            // The purchase order is looked for only when the option is on. Otherwise 0 is written
            // without a search.
            out.dump_field_bin(is_on(program_option::nightly_books) ? purchase_behind(order->head) : 0);
        }},
    {"CodUnivocoUfficio", DBOR::office_code},
    {"Email",
        [](JsonRow& out, const auto& order) {
            // The other half of the choice made for Note: empty unless the remarks were taken for
            // an address.
            out.dump_field_string(has_address_for_mail(order) ? order.characters(DBOR::remarks) : "");
        }},
    {"Telefono", resellers<DBOR::telephone>},
    {"Referente", resellers<DBOR::contact>},
    {"NumProgConsegna", resellers<DBOR::volume>},
    {"DataMaxInstallazione",
        [](JsonRow& out, const auto& order) {
            // The reseller's date is the one that also goes out as DataRiesameISO2. The others get
            // an empty field and not their review date, which would mean something else under this
            // name.
            if (by_reseller())
                out.dump_field_date(order[DBOR::second_review_date]);
            else
                out.dump_field_empty();
        }},
    {"val_Sospeso", resellers<DBOR::review_passed>},
    {"val_RichiestoCollaudo", resellers<DBOR::second_review_passed>},
    {"code_Azienda", company},
    {"@notes", notes_of<&CustomerOrder::head>},
}};

// The quantity carried over fills both QtaEvasa and QtaEvRipresa, and the net price both the plain
// column and the one in currency. Here the net price isn't converted at the rate of the order.
inline constexpr std::array<ExportColumn<DBRO::Stored>, 28> customer_order_rows {{
    {"NumeroRiga", DBRO::row},
    {"code_Articolo", article_of_row<DBRO::article>},
    {"DescArticolo", DBRO::description},
    {"code_RigheUnitaMisura", unit_of_row<DBRO::article, DBRO::unit>},
    {"Quantita", DBRO::quantity},
    {"ValoreUnitario", DBRO::price},
    {"Sconto", DBRO::discount},
    {"code_AliquotaIVA", DBRO::vat_code},
    {"code_SottRicavo", DBRO::account},
    {"code_Agente", DBRO::agent},
    {"ProvvigioneFissa", DBRO::fixed_commission},
    {"ProvvigioneVariabile", DBRO::variable_commission},
    {"RiferimentoInterno", DBRO::reference},
    {"ValoreUnitarioNetto", DBRO::net_price},
    {"ValoreUnitNettoVC", DBRO::net_price},
    {"QtaFiscale", DBRO::fiscal_quantity},
    {"ValoreUnitarioFiscale", DBRO::fiscal_value},
    {"ValoreUnitIVAInclusa", DBRO::price_with_vat},
    {"PrezzoVendita", DBRO::sale_price},
    {"PrezzoAcquisto", DBRO::purchase_price},
    {"CostoRiferimento", DBRO::cost},
    {"DataPrevConsegna", DBRO::delivery_date},
    {"QtaEvasa", DBRO::carried_over},
    {"QtaNonEvadibile", DBRO::not_evadable},
    {"QtaEvRipresa", DBRO::carried_over},
    {"TotRigaScont", DBRO::net_total},
    {"code_AccordoQuadro", DBRO::agreement},
    {"val_StatoRiga", state_of_row<Selling>},
}};

void dump_DBOR(Export& run)
{
    // Orders have no test like that of the stock movements: each card read is handed on, and its
    // state tells how far it has come.
    run.table({.names = {"QX_OrdiniClienti", customer_orders,
                   {{"@rows", {"QX_RigheOrdiniClienti", customer_order_rows}}}},
                  .shown = "Ordini a Clienti"},
        [&](Table& table) {
            // The order isn't const, because exported builds a trade on it that needs to be able
            // to change it.
            table.each_card<DBRO::Stored>(DBOR::by_internal_number, [&](OrderOf<Selling>& order) {
                // Notes the destination that the order names, with its customer. This is done for
                // customers only: dump_DBAQ has no such step.
                gather_destination(
                    run, order.head.characters(DBOR::party), order.head.characters(DBOR::destination));
                // The head goes out from what exported returns, but the rows come straight from
                // the order and not from the trade.
                table.add(customer_orders, exported<Selling>(run, order),
                    [&](JsonRow& out) { out.rows(customer_order_rows, order.rows); });
            });
        });
}

// ---- To suppliers

using SupplierOrder = ExportedOrder<Buying>;

// The reseller has goods delivered to the customer that an order names.
static bool is_delivered_directly(const Exported<SupplierOrder>& order)
{
    // The customer to be invoiced serves as the mark: an empty one means that the goods come to
    // the firm. For anyone but the reseller the answer is no, even if a customer is named.
    return by_reseller() && !order.characters(DBAQ::invoiced).empty();
}

template <const Text<DBAQ::Stored>& field>
static void delivered_directly(JsonRow& out, const Exported<SupplierOrder>& order)
{
    // The ConsDir columns repeat the data of the invoiced customer. They are written empty when
    // the goods aren't delivered directly, while the Fatt columns carry the same data in either
    // case.
    out.dump_field_string(is_delivered_directly(order) ? order.characters(field) : "");
}

// The nation is the exception among the ConsDir columns: it comes from ExportedOrder and is
// written whether or not the goods are delivered directly.
inline constexpr std::array<ExportColumn<SupplierOrder>, 68> supplier_orders {{
    {"@numrec", count},
    {"NumeroInterno", DBAQ::internal_number},
    {"code_Tipologia", DBAQ::type},
    {"val_Stato", state_of_order<Buying>},
    {"NumeroProgressivo", DBAQ::number},
    {"Suffisso", DBAQ::suffix},
    {"DataOrdine", DBAQ::date},
    {"code_Fornitore", DBAQ::party},
    {"DenominazioneFornitore", two_lines(DBAQ::name, DBAQ::more_name)},
    {"IndirizzoFornitore", DBAQ::address},
    {"LocalitaFornitore", DBAQ::town},
    {"CAPFornitore", DBAQ::postcode},
    {"val_NazioneFornitore", value<&SupplierOrder::nation>},
    {"ProvinciaFornitore", DBAQ::province},
    {"PartitaIVAFornitore", DBAQ::vat_number},
    {"code_ClienteFatt", DBAQ::invoiced},
    {"DenominazioneFatt", two_lines(DBAQ::invoiced_name, DBAQ::invoiced_more_name)},
    {"IndirizzoFatt", DBAQ::invoiced_address},
    {"LocalitaFatt", DBAQ::invoiced_town},
    {"CAPFatt", DBAQ::invoiced_postcode},
    {"ProvinciaFatt", DBAQ::invoiced_province},
    {"val_NazioneFatt", value<&SupplierOrder::nation>},
    {"code_ClienteConsDir", delivered_directly<DBAQ::invoiced>},
    {"DenominazioneConsDir",
        [](JsonRow& out, const auto& order) {
            // Needs a function of its own because the name is in two fields, which
            // delivered_directly, made for a single one, can't join.
            if (is_delivered_directly(order))
                out.dump_rag_soc_string(
                    order.characters(DBAQ::invoiced_name), order.characters(DBAQ::invoiced_more_name));
            else
                out.dump_field_empty();
        }},
    {"IndirizzoConsDir", delivered_directly<DBAQ::invoiced_address>},
    {"LocalitaConsDir", delivered_directly<DBAQ::invoiced_town>},
    {"CAPConsDir", delivered_directly<DBAQ::invoiced_postcode>},
    {"ProvinciaConsDir", delivered_directly<DBAQ::invoiced_province>},
    {"val_NazioneConsDir", value<&SupplierOrder::nation>},
    {"code_IndirizzoDestinazione", DBAQ::destination},
    {"DenominazioneDestinazione", two_lines(DBAQ::destination_name, DBAQ::destination_more_name)},
    {"IndirizzoDest", DBAQ::destination_address},
    {"LocalitaDest", DBAQ::destination_town},
    {"CAPDest", DBAQ::destination_postcode},
    {"ProvinciaDest", DBAQ::destination_province},
    {"val_NazioneDest", value<&SupplierOrder::nation>},
    {"ScontoGlobale", DBAQ::discount},
    {"val_AddSpese", DBAQ::charges_expenses},
    {"code_Listino", list_number(DBAQ::price_list)},
    {"code_CondizionePagamento", DBAQ::payment},
    {"code_Banca", DBAQ::bank},
    {"code_BancaAzienda", DBAQ::our_bank},
    {"code_CondizioneConsegna", DBAQ::delivery_terms},
    {"val_AddettoTrasporto", carried_by<DBAQ::carried_by>},
    {"code_Vettore1", empty},
    {"code_Vettore2",
        [](JsonRow& out, const auto& order) {
            // Only the start is compared, and in capitals: "CONSUMABILI" matches, "Consumabili"
            // and "MAT. CONSUMAB" don't.
            const bool goes_with_consumables
                = order.characters(DBAQ::second_carrier_text).starts_with("CONSUMAB");
            // The text itself isn't written, only the code "CO" or nothing, and the first carrier
            // is left empty for all.
            out.dump_field_string(by_reseller() && goes_with_consumables ? "CO" : "");
        }},
    {"SpeseImballo", DBAQ::packing},
    {"SpeseTrasporto", DBAQ::transport},
    {"SpeseIncasso", DBAQ::collection},
    {"SpeseVarie", DBAQ::other_expenses},
    {"code_CausaleMagazzino", DBAQ::causal},
    {"code_TitDepEntrata", deposit<DBAQ::to_warehouse, DBAQ::to_deposit, first_deposit>},
    {"code_TitDepUscita", deposit<DBAQ::from_warehouse, DBAQ::from_deposit>},
    {"Note", DBAQ::remarks},
    {"code_Valuta", currency(DBAQ::currency)},
    {"DataCambio", DBAQ::date},
    {"CoefficienteCambio", rate(DBAQ::exchange_rate)},
    {"DataPrevConsegna", DBAQ::delivery_date},
    {"code_CausContabile", DBAQ::reason},
    {"AnNumDocPA", DBAQ::public_document},
    {"TotaleImponibile", value<&SupplierOrder::taxable>},
    {"TotaleIVA", value<&SupplierOrder::vat>},
    {"TotaleDocumento", value<&SupplierOrder::total>},
    {"code_AccordoQuadro", DBAQ::agreement},
    {"val_ModalitaTrasporto", less_one(DBAQ::transport_mode)},
    {"val_EvasParziale", DBAQ::partial_evasion},
    {"code_Azienda", company},
    {"@notes", notes_of<&SupplierOrder::head>},
}};

// Close to the rows of customers, but not the same: there are no agent, commissions, sale price or
// cost, the account goes out as code_ContropartitaContabile, and the fiscal value is named
// ValUnitarioFiscale where the other list has ValoreUnitarioFiscale. Don't copy names from one
// list to the other.
inline constexpr std::array<ExportColumn<DBRA::Stored>, 22> supplier_order_rows {{
    {"NumeroRiga", DBRA::row},
    {"code_Articolo", article_of_row<DBRA::article>},
    {"DescArticolo", DBRA::description},
    {"code_RigheUnitaMisura", unit_of_row<DBRA::article, DBRA::unit>},
    {"Quantita", DBRA::quantity},
    {"ValoreUnitario", DBRA::price},
    {"Sconto", DBRA::discount},
    {"code_AliquotaIVA", DBRA::vat_code},
    {"code_ContropartitaContabile", DBRA::account},
    {"RiferimentoInterno", DBRA::reference},
    {"ValoreUnitarioNetto", DBRA::net_price},
    {"ValoreUnitNettoVC", DBRA::net_price},
    {"QtaFiscale", DBRA::fiscal_quantity},
    {"ValUnitarioFiscale", DBRA::fiscal_value},
    {"ValoreUnitIVAInclusa", DBRA::price_with_vat},
    {"DataPrevConsegna", DBRA::delivery_date},
    {"QtaEvasa", DBRA::carried_over},
    {"QtaNonEvadibile", DBRA::not_evadable},
    {"QtaEvRipresa", DBRA::carried_over},
    {"TotRigaScont", DBRA::net_total},
    {"code_AccordoQuadro", DBRA::agreement},
    {"val_StatoRiga", state_of_row<Buying>},
}};

void dump_DBAQ(Export& run)
{
    run.table({.names = {"QX_OrdiniFornitori", supplier_orders,
                   {{"@rows", {"QX_RigheOrdiniFornitori", supplier_order_rows}}}},
                  .shown = "Ordini a Fornitori"},
        [&](Table& table) {
            // Goes the same way as dump_DBOR: the totals are worked out on the order, then the
            // head is written from the result and the rows from the order itself.
            table.each_card<DBRA::Stored>(DBAQ::by_internal_number, [&](OrderOf<Buying>& order) {
                table.add(supplier_orders, exported<Buying>(run, order),
                    [&](JsonRow& out) { out.rows(supplier_order_rows, order.rows); });
            });
        });
}

}
