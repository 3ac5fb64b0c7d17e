/*
 * Ties the columns of a text file to the fields of an archive. all_text_fields() gives what an
 * archive offers, and names_line() and create_iemspec() turn a selection of it into a line of
 * titles and a description of the lines. In the other direction named_fields() decides whether a
 * line holds titles and which field each column means; the small questions behind it sort and
 * explain columns by their titles. Selections are saved as paths and read back against the fields
 * that the archive has now. The window at the end lets a person choose, load and save them.
 */
#include "norvo/upkeep/text_fields.h"

#include "common/upkeep.h"
#include "database/client.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/files/replace.h"
#include "norvo/cards/list_dialog.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/column_names.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/columns.h"
#include "norvo/session/paths.h"
#include "norvo/session/text_lines.h"
#include "norvo/upkeep/price_text.h"
#include "records/DBAG.h"
#include "records/DBCF.h"
#include "records/DBEF.h"
#include "records/DBLI.h"
#include "records/DBLO.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBRM.h"
#include "records/DBRP.h"
#include "records/DBSK.h"
#include "records/DBSN.h"
#include "records/SYST.h"
#include "records/TBCC.h"
#include "records/TBPG.h"
#include "records/TBPU.h"

#include <algorithm>
#include <initializer_list>
#include <ranges>
#include <utility>

namespace norvo {

static constexpr Code users = TBPU::code;

// ---- Fields

TextFields all_text_fields(const archinfo& archive)
{
    TextFields fields = fill_desclist_from_card(archive);
    if (archive.code == users) {  // the others are rights, and what the password left behind
        const auto typed = columns_of_cards(users, Columns::all).columns;
        std::erase_if(fields, [&](const IndexColumn& field) {
            return std::ranges::none_of(typed,
                [&](const IEMColumn& column) { return std::ranges::equal(column.path, steps_of(field)); });
        });
    }
    return fields;
}

TextFields::const_iterator find_column(const TextFields& fields, Code id)
{
    return std::ranges::find(fields, id, [](const IndexColumn& field) { return field.item.id; });
}

bool has_column(const TextFields& fields, Code id)
{
    return find_column(fields, id) != fields.end();
}

bool is_party_of_item(Code field)
{
    return field == DBPA::party.id || field == DBEF::party.id;
}

IEMType create_iemspec(const TextFields& fields, char separator)
{
    IEMType type;
    type.use_spreadsheets(separator);
    for (const IndexColumn& field : fields) {
        const auto steps = steps_of(field);
        // The conversion of an amount sits in the upper bits of `shown` and is moved down; other
        // fields get 0.
        const auto conversion
            = shows_amount(field) ? static_cast<std::uint16_t>(field.shown >> display::conversion_shift) : 0;
        type.columns.push_back({{steps.begin(), steps.end()}, static_cast<std::uint16_t>(conversion),
            field.item.id == DBLO::expires.id});
    }
    return type;
}

// Keeps the order of the fields, so a place that ColumnNames tells is also an index into them.
// names_line() and named_fields() count on that.
static ColumnNames names_of(const TextFields& fields)
{
    std::vector<ColumnNames::Column> columns;
    for (const IndexColumn& field : fields)
        columns.push_back({field.item.id, field.title});
    return ColumnNames(std::move(columns));
}

std::string names_line(const archinfo& archive, const TextFields& fields, char separator)
{
    const TextFields all = all_text_fields(archive);
    const ColumnNames names = names_of(all);
    std::string line;
    for (const IndexColumn& field : fields) {
        // Each field must be one of the archive's: its place among all of them picks the name, and
        // the end of the list has none.
        const auto place = find_column(all, field.item.id);
        if (!line.empty())
            line += separator;
        line += as_field(names.in_file(static_cast<std::size_t>(place - all.begin())), separator);
    }
    return line;
}

// Parted by '|' and in order of preference: where neither has a field yet, "Codice" takes the
// article before "EAN" can. Price lists and DBRM share them.
static constexpr std::string_view article_codes
    = "Codice|Codice a barre|Cod. a barre|Barcode|EAN|EAN13|Codice EAN|ISBN|Codice ISBN|Suo codice";
// names_price_with_vat() reads this list too, so a title added here both takes the price of a list
// and tells that VAT is in it.
static constexpr std::string_view prices_with_vat
    = "Prezzo ivato|Prezzo con IVA|Prezzo IVA inclusa|Prezzo IVA compresa|Prezzo al pubblico|Prezzo pubblico";

// What other programs call otherwise. Of those that mean the same field the first one here takes it.
static constexpr struct {
    Code archive;
    Code field;
    std::string_view names;
} known_elsewhere[] = {
    {DBCF::code, DBCF::CFCD.id, "Codice cliente|Codice fornitore|Cod. cliente|Cod. fornitore"},
    {DBCF::code, DBCF::CFPI.id, "P.IVA|P. IVA"},
    {DBCF::code, DBCF::CFcf.id, "C.F.|Cod. fiscale|Cod.Fisc.|Cod. Fisc."},
    {DBCF::code, DBCF::CFlo.id, "Città|Comune"},
    {DBCF::code, DBCF::CFpr.id, "Prov.|Prov|Pr."},
    {DBCF::code, DBCF::CFEM.id, "Email"},
    {DBCF::code, DBCF::CFte.id, "Tel.|Tel|Telefono 1|Cellulare|Cell.|Cell|N. telefono"},
    {DBCF::code, DBCF::CFCC.id, "IBAN"},  // which is split
    {DBCF::code, DBCF::CFDN.id, "Data nascita"},
    {DBCF::code, DBCF::CFFI.id, "Fido"},
    {DBCF::code, DBCF::CFDE.id, "Rag. soc."},
    {DBCF::code, DBCF::CFuu.id, "Codice destinatario|Codice univoco|Codice SDI|Cod. SDI|SDI"},
    {DBCF::code, DBCF::CFpg.id, "Condizioni di pagamento|Condizioni pagamento|Modalità di pagamento"},
    {DBPA::code, DBPA::document.id,
        "N. doc.|Num. doc.|Nr. fattura|N° fattura|Fattura|N. fattura|Numero fattura|"
        "N. documento|Numero documento|Fattura n.|Num."},
    {DBPA::code, DBPA::number.id, "Documento"},  // beside a number it is the document's type
    {DBPA::code, DBPA::document_date.id, "Data doc.|Data"},
    {DBPA::code, DBPA::party.id,
        "Codice cliente|Codice fornitore|Cod. cliente|Cod. fornitore|Codice|Cod.|"
        "Ragione sociale|Denominazione"},
    {DBPA::code, DBPA::reason.id, "Tipo documento|Tipo doc.|Tipo doc|Tipo"},
    {DBPA::code, DBPA::total.id,
        "Totale documento|Totale fattura|Importo fattura|Importo totale|Importo originale"},
    {DBPA::code, DBPA::balance.id,
        "Residuo|Da pagare|Da incassare|Da saldare|Importo residuo|Importo aperto"},
    {DBEF::code, DBEF::party.id, "Codice cliente|Cod. cliente|Codice|Cod.|Ragione sociale|Denominazione"},
    {DBEF::code, DBEF::list_date.id, "Data presentazione|Data di presentazione|Presentato il"},
    {DBLP::code, DBLP::price_list.id, "N. listino|Numero listino|Codice listino"},
    {DBLP::code, DBLP::article.id, article_codes},
    {DBLP::code, DBLP::price.id, prices_with_vat},
    {DBMG::code, DBMG::sale_price.id,
        "Prezzo di vendita|Prezzo vendita|Prezzo listino|Prezzo di listino|Listino"},
    {DBMG::code, DBMG::barcode.id, "ISBN|Codice ISBN"},
    {DBMG::code, DBMG::description.id, "Titolo"},
    {DBMG::code, DBMG::unit.id, "U.M.|UM"},
    {DBMG::code, DBMG::price_with_vat.id, "Prezzo ivato|Prezzo IVA inclusa|Prezzo IVA compresa"},
    {DBMG::code, DBMG::vat_code.id, "Codice IVA|Aliquota"},
    {DBMG::code, DBMG::remarks.id, "Note"},
    {DBMG::code, DBMG::minimum_stock.id, "Scorta min.|Giacenza minima|Scorta di sicurezza"},
    {DBRM::code, DBRM::unit.id, "U.M.|UM|Unità di misura"},
    {DBRM::code, DBRM::article.id, article_codes},
    {DBRM::code, DBRM::quantity.id, "Contati|Contate|Giacenza|Esistenza|Copie"},
    {DBRM::code, DBRM::unit_value.id, "Costo|Costo unitario|Costo medio|Ultimo costo"},
    {DBRM::code, DBRP::amount.id, "Valore|Valore totale"},
    {DBRM::code, DBMV::to_deposit.id, "Deposito|Magazzino"},
    {DBRM::code, DBMV::party.id, "Codice cliente|Cod. cliente|Cliente|Presso"},
    {DBRM::code, DBLO::lot.id, "Lotto|Matricola"},
    {DBRM::code, DBLO::expires.id, "Data di scadenza"},
    {DBSK::code, DBSK::code_of_account.id, "Conto"},
    {TBCC::code, TBCC::CACD.id, "Causale"},
    {TBPG::code, TBPG::CPtp.id, "Tipo pagamento|Tipo di pagamento|Modalità di pagamento|Tipo"},
    {TBPG::code, TBPG::CPnr.id, "Numero rate|N. rate|Nr. rate"},
    {TBPG::code, TBPG::CPI1.id, "Giorni prima rata"},  // as their card calls them
    {TBPG::code, TBPG::CPI2.id, "Giorni tra le rate"},
    {DBAG::code, DBAG::AGDE.id, "Agente"},
    {DBAG::code, DBAG::AGPC.id, "Provvigione"},
};

// `found` has an entry for each title: the field that it means, as an index, or nothing. Only
// titles without a field get one here, and a field goes to one column at most. So what find_all()
// has decided stays, but for the parties below.
static void take_titles_of_others(const archinfo& archive, const ColumnNames& names,
    const std::vector<std::string>& titles, std::vector<std::optional<std::size_t>>& found)
{
    bool has_codes = false;  // of customers or suppliers
    for (const auto& [of, field, others] : known_elsewhere) {
        if (of != archive.code)
            continue;
        const auto place = names.find(code_text(field));
        // The names are tried in their order here, not in the file's. If "Listino" and "Prezzo
        // vendita" are both without a field and the price of sale is free, "Prezzo vendita" takes
        // it and "Listino" stays unknown.
        for (std::string_view rest = others; !rest.empty();) {
            const std::string name = next_field(rest, '|');
            const auto title = std::ranges::find(titles, plain_title(name), plain_title);
            if (title == titles.end())
                continue;
            const bool is_party = is_party_of_item(field) || field == DBMV::party.id;
            // Say "Cliente" has taken the party and "Cod. cliente" stands beside it: the first
            // title with a code sets the field free, so that the code can take it just below.
            // `has_codes` lets this happen once, or a "Cod. fornitore" would take the field away
            // from "Cod. cliente" again.
            if (is_party && name.starts_with("Cod") && !std::exchange(has_codes, true))
                std::ranges::replace(found, place, std::nullopt);  // "Cliente" has their names, then
            if (auto& column = found[static_cast<std::size_t>(title - titles.begin())];
                !column && std::ranges::count(found, place) == 0)
                column = place;
        }
    }
}

// Who has delivered the goods on the shelf doesn't have them, as a customer who tries them does. Beside
// "Codice" an "Articolo" is its name.
static void leave_names_beside_goods(const archinfo& archive, std::span<const std::string> titles,
    std::vector<std::optional<std::size_t>>& found)
{
    if (archive.code != DBRM::code && archive.code != DBLP::code)
        return;
    const bool has_codes = std::ranges::count(titles, "CODICE", plain_title) > 0;
    for (std::size_t i = 0; i < titles.size(); ++i)
        if (const std::string title = plain_title(titles[i]);
            title.starts_with("FORNITORE") || (has_codes && title == "ARTICOLO"))
            found[i].reset();
}

// Used twice: named_fields() keeps such titles off the amount of VAT, and unknown_column() tells
// the person what is needed instead.
static bool names_vat_rate(std::string_view name)
{
    static constexpr std::string_view titles[] = {"IVA %", "% IVA", "ALIQUOTA IVA", "ALIQ. IVA", "COD. IVA"};
    return std::ranges::count(titles, plain_title(name)) > 0;
}

// A card's own texts are hardly ever names of fields, so half of the columns tell; the key does so alone, and
// so does an article's barcode.
std::optional<TextFields> named_fields(const archinfo& archive, std::string_view line, char separator)
{
    const TextFields all = all_text_fields(archive);
    const ColumnNames names = names_of(all);
    // Rows and prices of lists are known by their article, not by a key of their own.
    const Code key = archive.code == DBRM::code ? DBRM::article.id
        : archive.code == DBLP::code            ? DBLP::article.id
                                                : key_field(archive).id;
    std::vector<std::string> titles;
    while (!line.empty())
        titles.push_back(next_field(line, separator));
    auto found = names.find_all(titles);
    // This must come before the titles of others. An "Articolo" that still held the article would
    // keep "Codice" from getting it, as a field is given to one column only.
    leave_names_beside_goods(archive, titles, found);
    if (archive.code == DBPA::code)  // whose IVA is an amount
        for (std::size_t i = 0; i < titles.size(); ++i)
            if (names_vat_rate(titles[i]))
                found[i].reset();
    take_titles_of_others(archive, names, titles, found);
    TextFields named;
    int known = 0;
    int unknown = 0;
    bool has_key = false;
    for (std::size_t i = 0; i < titles.size(); ++i) {
        const std::string& name = titles[i];
        const IndexColumn* const field = found[i] ? &all[*found[i]] : nullptr;
        // A column without a field stays in the list with its title alone, so that the places here
        // match the columns of the file.
        named.push_back(field ? *field : IndexColumn {.title = std::string(trim(name))});
        if (field)
            ++known;
        else if (!trim(name).empty())
            ++unknown;
        has_key |= field && (field->item.id == key || field->item.id == DBMG::barcode.id);
    }
    // Blank titles count on neither side. Three known beside three unknown pass as titles, two
    // beside three don't; nor does one beside one, since a single match may be chance. The key or
    // a barcode outweighs all that.
    const bool may_be_texts = known == 1 ? unknown > 0 : unknown > known;
    if (known == 0 || (may_be_texts && !has_key))
        return {};
    return named;
}

static bool is_one_of(std::string_view title, std::initializer_list<std::string_view> titles)
{
    return std::ranges::count(titles, title) > 0;
}

bool repeats_party(const archinfo& archive, std::string_view name)
{
    // Where something is owed, the codes of the party and the supplier's name count as well. In
    // DBRM only the three names of a customer do, and repeats_code() sees to "Fornitore".
    const bool is_owed = archive.code == DBPA::code || archive.code == DBEF::code;
    if (!is_owed && archive.code != DBRM::code)
        return false;
    const std::string title = plain_title(name);
    return is_one_of(title, {"RAGIONE SOCIALE", "CLIENTE", "DENOMINAZIONE"})
        || (is_owed
            && is_one_of(title,
                {"FORNITORE", "CODICE CLIENTE", "CODICE FORNITORE", "COD. CLIENTE", "COD. FORNITORE"}));
}

bool repeats_code(const archinfo& archive, std::string_view name)
{
    const std::string title = plain_title(name);
    if (archive.code == DBPA::code || archive.code == DBEF::code)
        return repeats_party(archive, name);
    // A beginning is enough for the supplier, so "Fornitore abituale" counts too, as it does in
    // leave_names_beside_goods(); the others must match whole.
    return (archive.code == DBLP::code || archive.code == DBRM::code)
        && (title.starts_with("FORNITORE")
            || is_one_of(title,
                {"ARTICOLO", "DESCRIZIONE", "DESCRIZIONE ARTICOLO", "CODICE A BARRE", "COD. A BARRE",
                    "BARCODE", "EAN", "EAN13", "CODICE EAN", "ISBN", "CODICE ISBN", "TITOLO", "SUO CODICE"}));
}

bool names_unit_of_price(const archinfo& archive, std::string_view name)
{
    static constexpr std::string_view titles[] = {"UM", "U.M.", "UDM", "UNITA", "UNITA DI MISURA"};
    return archive.code == DBLP::code && std::ranges::count(titles, plain_title(name)) > 0;
}

bool names_price_with_vat(std::string_view name)
{
    const std::string title = plain_title(name);
    // Both sides go through plain_title(), as the list is written the way people write titles, not
    // in capitals.
    for (std::string_view rest = prices_with_vat; !rest.empty();)
        if (plain_title(next_field(rest, '|')) == title)
            return true;
    return false;
}

bool names_state_of_bill(const archinfo& archive, std::string_view name)
{
    return archive.code == DBEF::code && plain_title(name) == "STATO";
}

bool names_side_of_item(const archinfo& archive, std::string_view name)
{
    return archive.code == DBPA::code && is_one_of(plain_title(name), {"D/A", "DARE/AVERE"});
}

// For a column that has got no field: its title, and in three cases a hint where its contents
// belong or what is needed instead. The rest is left to ColumnNames.
std::string unknown_column(const archinfo& archive, std::string_view name)
{
    // A "Listino 2" may come here, and so may a "Listino" whose field another title has taken.
    if (archive.code == DBMG::code && plain_title(name).starts_with("LISTINO"))
        return std::string(trim(name)) + " (in un file suo, per «Prezzi dei listini»)";
    // Take "Telefono" and "Cellulare" in one file: both mean the same field, and it goes to one
    // column.
    if (archive.code == DBCF::code && plain_title(name).starts_with("CELL"))
        return std::string(trim(name)) + " (scrivilo in «Telefono», dopo l'altro numero)";
    if (archive.code == DBPA::code && names_vat_rate(name))
        return std::string(trim(name)) + " (serve l'importo, nella colonna IVA)";
    return names_of(all_text_fields(archive)).unknown(name);
}

bool has_lines_of_rows(const archinfo& archive)
{
    // DBMG may have rows, but goes with the archives of one line a card. This answer sends an
    // archive of the registry to archives_with_rows() or to archives_as_text(), and not to both.
    return archive.definition->rows != 0 && archive.code != id("DBMG");
}

std::vector<const archinfo*> archives_with_rows(TextWay way)
{
    // An import is asked for the rights to create, modify and remove together; writing out asks
    // just for the right to open.
    constexpr int writes = right::create | right::modify | right::remove;
    std::vector<const archinfo*> archives;
    for (const auto& archive : zrt_udp.registry)
        if (has_lines_of_rows(*archive)
            && get_permission(archive->code, way == TextWay::out ? right::open : writes))
            archives.push_back(archive.get());
    // Receipts come from tills, but those that were refused are corrected by a person.
    if (way == TextWay::in && get_permission(SYST::code, writes))
        archives.push_back(archive_to_exchange(DBSN::code));
    return archives;
}

std::vector<const archinfo*> archives_as_text(TextWay way)
{
    // These can be written out, but aren't offered for reading.
    constexpr Code never_read[] = {id("TBXF"), id("SYST"), id("TBMA")};
    constexpr int writes = right::create | right::modify | right::remove;
    // For the users' cards the rights alone aren't enough, in either direction: the asterisk is
    // needed as well.
    const bool is_administrator = RecordView<TBPU::Stored>(zrt_udp.user)[TBPU::PUUT].starts_with('*');
    std::vector<const archinfo*> archives;
    for (const auto& archive : zrt_udp.registry) {
        if (has_lines_of_rows(*archive))
            continue;
        const bool may = get_permission(archive->code, way == TextWay::out ? right::open : writes)
            && (archive->code != users || is_administrator);
        if (may && (way == TextWay::out || std::ranges::count(never_read, archive->code) == 0))
            archives.push_back(archive.get());
    }
    // The prices of lists go by the right on DBLI, and to read them in only the right to modify is
    // asked for, unlike above.
    if (get_permission(DBLI::code, way == TextWay::out ? right::open : right::modify))
        archives.push_back(&list_prices());
    // After the last addition, or the prices of lists would stand at the end instead of at their
    // name.
    std::ranges::sort(archives, {}, [](const archinfo* one) { return one->definition->name; });
    return archives;
}

// ---- Saved lists: how many fields, the archive, then the path of each

static constexpr std::size_t list_head = 6;
// A path is written whole, its first number saying how many of the steps behind it count. So all
// have one length, and the reader can go from one to the next without looking inside.
static constexpr std::size_t path_length = sizeof(IndexColumn::path);

Result write_field_list(const FileSpec& file, Code archive, const TextFields& fields)
{
    std::vector<std::byte> bytes(list_head + fields.size() * path_length);
    // read_field_list() goes by the length of the file, not by this count.
    store_little<std::uint16_t>(bytes.data(), static_cast<std::uint16_t>(fields.size()));
    store_little<Code>(&bytes[2], archive);
    std::byte* at = bytes.data() + list_head;
    for (const IndexColumn& field : fields)
        for (const std::int32_t step : field.path) {
            store_little<std::int32_t>(at, step);
            at += sizeof step;
        }
    return replace_file(file, bytes);
}

static constexpr std::int32_t no_such_archive = -7002;

Result read_field_list(const FileSpec& file, Code& archive, TextFields& fields)
{
    std::vector<std::byte> bytes;
    if (const Result read = read_file(file, bytes); !read.ok())
        return read;
    if (bytes.size() < list_head)
        return file_error::end_of_file;
    const Code code = load_little<Code>(&bytes[2]);
    const archinfo* const of = code == DBLP::code ? &list_prices() : getnamedarchinfo(code);
    if (!of)
        return no_such_archive;
    // Up to here nothing of the caller's has changed. From here on no failure is returned: paths
    // that the archive doesn't have, or that the file cuts short at its end, are passed over. So
    // the list may come back shorter than it was saved, or empty.
    archive = of->code;
    fields.clear();
    const TextFields all = all_text_fields(*of);
    for (std::size_t at = list_head; at + path_length <= bytes.size(); at += path_length) {
        const auto field = std::ranges::find_if(all, [&](const IndexColumn& one) {
            // The number of steps comes first, and only when it agrees are the steps compared,
            // each four bytes long behind it: step 0 at +4, step 1 at +8. Unused steps aren't
            // looked at.
            return load_little<std::int32_t>(&bytes[at]) == one.path[0]
                && std::ranges::equal(
                    steps_of(one), std::views::iota(0, one.path[0]) | std::views::transform([&](int step) {
                        return load_little<std::int32_t>(
                            &bytes[at + 4 * (static_cast<std::size_t>(step) + 1)]);
                    }));
        });
        if (field != all.end())
            fields.push_back(*field);
    }
    return 0;
}

// ---- The window

namespace {

constexpr int fields_window = 1100;
enum Button { all_fields = 3, no_fields, load_list, save_list };

// Chosen and offered fields share one list: the first `count` are chosen, in the order of the
// file's columns, and the rest are offered. Whatever moves a field or replaces the list must keep
// `count` in step. The archive can change while the window is open, when a saved list is loaded.
class TextFieldsDialog final : public ListDialog {
public:
    TextFieldsDialog(TextWay way, const archinfo& archive, const TextFields& chosen)
        : ListDialog(id("FIEL"), Purpose::change)
        , way(way)
        , archive(&archive)
    {
        take(chosen);
    }

    const archinfo* of() const { return archive; }
    std::string title() const { return "Campi - " + std::string(archive->definition->name); }
    TextFields chosen() const { return {fields.begin(), fields.begin() + distance(count)}; }

private:
    static std::ptrdiff_t distance(std::size_t count) { return static_cast<std::ptrdiff_t>(count); }

    // The chosen ones first.
    void take(const TextFields& chosen)
    {
        fields = chosen;
        count = chosen.size();
        for (IndexColumn& field : all_text_fields(*archive))
            if (!has_column(chosen, field.item.id))
                fields.push_back(std::move(field));
    }

    ListSource source() override
    {
        return {.columns = {{"Campo", 40}, {"Colonna", 9, true}}, .row = [this](int row) {
                    // Rows count from 1. A chosen field shows its row, which is also its place
                    // among the chosen ones; the others show nothing.
                    const auto place = static_cast<std::size_t>(row) - 1;
                    return ListRow {{fields[place].title, place < count ? std::to_string(row) : ""}};
                }};
    }
    int rows() const override { return static_cast<int>(fields.size()); }
    std::string name(int row) const override { return fields[static_cast<std::size_t>(row) - 1].title; }

    // A field crosses the border, and the rest keep their order. With A and B chosen of A B C D,
    // row 1 gives B A C D and one chosen: A heads the offered ones. Row 4 would instead give A B D
    // C and three chosen: D comes last of them.
    void toggle(int row) override
    {
        const auto field = fields.begin() + row - 1;
        const auto end = fields.begin() + distance(count);
        if (field < end) {
            std::rotate(field, field + 1, end);
            --count;
        } else {
            std::rotate(end, field, field + 1);
            ++count;
        }
    }

    void used(Code, int button) override
    {
        if (button == all_fields)
            take(all_text_fields(*archive));
        else if (button == no_fields)
            count = 0;
        else if (button == load_list)
            load();
        else if (button == save_list)
            save();
        show_rows();
    }

    static const platform::FileFilter& lists()
    {
        static const platform::FileFilter filter {"Lista campi", {".viel"}};
        return filter;
    }

    void load()
    {
        const auto path = platform::ask_open_file("Scegli il file:", lists(), program_folder());
        if (!path)
            return;
        // Read aside, so that a file that fails leaves the window as it was.
        Code code = 0;
        TextFields read;
        const Result loaded = read_field_list(*path, code, read);
        // Here the file is too short for a list or names no known archive; below, its archive
        // isn't offered for this way or to this person. Other failures of reading come last, and
        // are told with the path.
        if (loaded == no_such_archive || loaded == file_error::end_of_file)
            return say_outcome(MGetString(text_id::TXFC));
        const auto offered = archives_as_text(way);
        const auto found = std::ranges::find(offered, code, &archinfo::code);
        if (loaded.ok() && found == offered.end())
            return say_outcome(MGetString(text_id::TXNI));
        if (!loaded.ok())
            return Kt2Err(loaded, id("VBUL"), *path, 0);
        // First the archive: the title and take() both read it.
        archive = *found;
        window->set_title(title());
        take(read);
    }

    void save()
    {
        if (count == 0)
            return platform::beep();
        if (const auto path
            = platform::ask_save_file("Nome del file:", lists(), program_folder() + "/Lista campi.viel"))
            ignore(tell_failure(write_field_list(*path, archive->code, chosen()), MGetString(text_id::TXLS)),
                "it is told");
    }

    const TextWay way;
    const archinfo* archive;
    TextFields fields;  // the chosen ones come first
    std::size_t count = 0;
};

}

// `archive` must point to one already, as the window starts with it. Both change together, and
// only when the person agrees: after a saved list was loaded the fields may belong to another
// archive than before.
bool choose_text_fields(TextWay way, const archinfo*& archive, TextFields& fields)
{
    TextFieldsDialog dialog(way, *archive, fields);
    if (!dialog.run(fields_window, dialog.title()))
        return false;
    archive = dialog.of();
    fields = dialog.chosen();
    return true;
}

}
