/*
 * Writes lots and serial numbers to text files of tabbed lines. A movement's lots go out from its
 * form in one of two layouts, a chosen set of lots is gathered by LotsFile, and the panel extracts
 * what one customer had of one article in a period. All of them build the whole content in memory
 * first and then replace the file in one step. Failures to write are told to the user where they
 * happen, while failures to read go back to the caller as a Result.
 */
#include "norvo/sales/lots/lot_files.h"

#include "common/quotes.h"
#include "database/records.h"
#include "kt4/files/replace.h"
#include "norvo/prints/job.h"
#include "norvo/prints/range_scan.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/document.h"
#include "norvo/sales/lots/contract_serial.h"
#include "norvo/sales/lots/lot_verification.h"
#include "norvo/session/alerts.h"
#include "norvo/session/clock.h"
#include "norvo/session/field_text.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/paths.h"
#include "norvo/session/session.h"
#include "norvo/session/tabbed_line.h"
#include "norvo/trade/lots.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBOR.h"
#include "records/DBRM.h"

namespace norvo {

namespace {

using tabbed::whole;
using tabbed::wide;

constexpr std::size_t date_width = 10;

// Day 0 stands for no date and gives the text in `none`, which is empty unless the caller names
// another.
std::string long_date(DayNumber day, std::string_view none = {})
{
    return day == 0 ? std::string(none) : day_in_words(day);
}

// Tells the user of a failure itself, so its callers have just the success left to announce.
bool is_written(const std::string& path, std::string_view content)
{
    return tell_failure(replace_file(path, std::as_bytes(std::span(content))), MGetString(text_id::MLno))
        .ok();
}

void write_and_tell(const std::string& path, std::string_view content)
{
    if (is_written(path, content))
        say_outcome(MGetString(text_id::LOfi, {path}));
}

// ---- A movement's

void export_as(std::string name, std::string_view content)
{
    // Names may hold a document's number, and a slash in it would be taken for a folder: "12/A"
    // becomes "12-A". The letter is taken as unsigned because an accented one could otherwise be
    // negative, count as less than a blank and be replaced too.
    std::ranges::replace_if(
        name,
        [](unsigned char letter) { return letter < ' ' || letter == '/' || letter == '\\' || letter == ':'; },
        '-');
    if (is_written(program_folder() + '/' + name, content))
        say_outcome(MGetString(text_id::MLok, {name}) + ":\n" + program_folder());
}

struct NamedLot {
    std::string code;
    std::string description;
};

// Goes from the row to its lot and from there to the article, whose description is brought to 24
// characters. The layout that needs the field's full width widens it again, but from this
// shortened text.
NamedLot lot_of(RecordView<DBRT::Stored> row)
{
    constexpr std::size_t shown_description = 24;
    const auto lot = find_record(DBLO::by_number(row[DBRT::lot]));
    const auto article = find_record(DBMG::by_code(lot[DBLO::article]));
    return {whole(lot, DBLO::lot), wide(article.characters(DBMG::description), shown_description)};
}

// That of the first row of the movement of stock which made it; blank where there is none.
Record<DBOR::Stored> order_of(const LotMovement& movement)
{
    const std::int32_t made_by = movement.rows.empty() ? 0 : movement.rows.front()[DBRT::movement];
    return find_record(DBOR::by_internal_number(find_record(DBRM::by_head(made_by, 1))[DBRM::order]));
}

// ---- Serial numbers

std::string name_of(const std::string& code)
{
    const auto party = find_record(DBCF::by_code(code));
    return party ? whole(party, DBCF::CFDE) : "";
}

// Adds a line for each lot of the movement whose row has the wanted article. The article is
// compared on the row of stock and not on the lot's card, and a row whose lot can't be found is
// passed over. The result is the scan's own, so that one that broke off isn't taken for a movement
// with few lots.
Result add_serials(RecordView<DBMV::Stored> movement, const std::string& article, std::string& content)
{
    using namespace DBMV;
    auto lots = scan(DBRT::by_movement(movement[number]));
    for (const auto& moved : lots) {
        const auto row = find_record(DBRM::by_head(movement[number], moved[DBRT::movement_row]));
        const auto lot = find_record(DBLO::by_number(moved[DBRT::lot]));
        if (!lot || row[DBRM::article] != article)
            continue;
        content += tabbed::line({std::to_string(movement[number]), whole(movement, note_number),
            long_date(movement[note_date]), whole(movement, invoice_number),
            long_date(movement[invoice_date]), whole(movement, party), name_of(movement[party]),
            whole(movement, destination), name_of(movement[destination]), whole(lot, DBLO::lot), ""});
    }
    return lots.result();
}

// Starts the content anew, headings first, so whatever the caller had in it is lost. The scan goes
// through the movements of the whole period by date and picks the customer's on the way; the first
// failure ends it and leaves the content incomplete.
Result estrazione_matricole(const KBMA::Options& wanted, std::string& content)
{
    content = tabbed::line({"Numero Mov.", "Num. DdT", "Data DdT", "Num. Fatt.", "Data Fatt.", "Cod.Cliente",
        "Cliente", "Cod.Destino", "Destino", "Matricola"});
    auto movements = scan_range(DBMV::by_date, wanted.period);
    for (const auto& movement : movements) {
        if (movement[DBMV::party] != wanted.customer)
            continue;
        if (const Result added = add_serials(movement, wanted.article, content); !added.ok())
            return added;
    }
    return movements.result();
}

}

void esporta_lotti_from_formml(const LotMovement& movement)
{
    const auto& head = movement.head;
    const auto day
        = [&](auto date) { return wide(date_text(head[date], date_form::separators), date_width); };
    // A document's number is shown only with its date: where the date is blank the column holds
    // blanks of the number's full width, so that the columns keep their place.
    const auto number = [&](auto text, auto date) {
        return wide(head.blank(date) ? "" : head.characters(text), text.length);
    };
    std::string content;
    for (const auto& row : movement.rows) {
        const NamedLot lot = lot_of(row);
        content += tabbed::line(
            {day(DBML::note_date), number(DBML::note_number, DBML::note_date), day(DBML::invoice_date),
                number(DBML::invoice_number, DBML::invoice_date), lot.code, lot.description});
    }
    export_as(std::to_string(head[DBML::number]) + "_lotti.txt", content);
}

void esporta_kpz_lotti_from_formml(const LotMovement& movement)
{
    constexpr std::string_view maker_setting = "kpz.produttore";
    const auto maker = firm_setting(maker_setting);
    // Without the maker's name there is no file at all: the user is told which setting is missing
    // and in which file it belongs.
    if (!maker)
        return say_outcome(MGetString(text_id::MLcf, {firm_settings_file(), std::string(maker_setting)}));
    const auto& head = movement.head;
    // Found once and used for every line, since all rows belong to the same movement.
    const auto order = order_of(movement);
    std::string content;
    for (const auto& row : movement.rows) {
        const NamedLot lot = lot_of(row);
        exp_kpz_new_sn_one_rec(content,
            {.serial = lot.code,
                .description = wide(lot.description, DBMG::description.length),
                .document = whole(head, DBML::note_number),
                .date = head[DBML::note_date],
                .order = order},
            *maker);
    }
    // Movement 57 with note 120 gives KPZ57_120_lotti.txt, and without a note KPZ57_lotti.txt.
    // Exporting the same movement again replaces its file.
    const std::string note = head.blank(DBML::note_number) ? "" : "_" + head[DBML::note_number];
    export_as("KPZ" + std::to_string(head[DBML::number]) + note + "_lotti.txt", content);
}

// The headings go in at once, so lots can be added straight away. Their 21 columns must stay in
// the order of the values in `add`.
LotsFile::LotsFile()
    : content(tabbed::line({"Cod. Articolo", "Matricola", "Numero Documento", "Data", "Cod. Cliente",
        "Rag. Sociale", "Indirizzo", "CAP", "Localita'", "Prov.", "Telefono", "Fax", "e-mail", "Cod. Destino",
        "Destino", "Indirizzo dest.", "CAP dest.", "Localita dest.'", "Prov. dest.", "DFA1", "DFTR"}))
{
}

// Gives one line for each row by which the lot has left, so a lot that went out with three notes
// has three lines, and one that is still wholly on hand has none. The customer's data come from
// his card as it is now, while the destination comes from the delivery note, found by number, date
// and party together.
Result LotsFile::add(RecordView<DBLO::Stored> lot)
{
    return each_row_of_lot(lot[DBLO::number], [&](RecordView<DBML::Stored> head, auto row) {
        if (stays_on_hand(row))
            return;
        using namespace DBCF;
        const auto party = find_record(by_code(head[DBML::party]));
        const auto sale = note_of(head[DBML::note_number], head[DBML::note_date], head[DBML::party]);
        content += tabbed::line({whole(lot, DBLO::article), whole(lot, DBLO::lot),
            whole(head, DBML::note_number), wide(long_date(head[DBML::note_date]), date_width),
            whole(head, DBML::party), whole(party, CFDE), whole(party, CFin), whole(party, CFcp),
            whole(party, CFlo), whole(party, CFpr), whole(party, CFte), whole(party, CFfx),
            whole(party, CFEM), whole(sale, DBDF::destination), whole(sale, DBDF::destination_name),
            whole(sale, DBDF::destination_address), whole(sale, DBDF::destination_postcode),
            whole(sale, DBDF::destination_town), whole(sale, DBDF::destination_province),
            whole(sale, DBDF::contact), whole(sale, DBDF::traceability)});
    });
}

// The name has the time down to the second, so a later export leaves the earlier ones in place.
void LotsFile::write() const
{
    const std::string moment
        = date_text(today(), date_form::full_year) + "_" + time_text(time_now(), date_form::seconds);
    write_and_tell(FAResolveFileSpec(zrt_udp.company_file) + "lotti_" + moment + ".txt", content);
}

// Proposes the current month from its first day to its last: on 14 February 2023, the 1st to the
// 28th. Customer and article come from the firm's settings and stay blank where these have none.
void SerialExtractionPanel::start()
{
    const CalendarDate now = calendar_date(today());
    options.period = {Kt2ToDate(now.year, now.month, 1), EndOfMonth(today())};
    options.customer = firm_setting("matricole.cliente").value_or("");
    options.article = firm_setting("matricole.articolo").value_or("");
}

// A failed read writes nothing, so the file of an earlier run stays as it was. Where nothing
// matches, the file is still replaced and holds the headings alone.
Result SerialExtractionPanel::run(const Options& wanted)
{
    std::string content;
    const Result read = estrazione_matricole(wanted, content);
    if (read.ok())
        write_and_tell(program_folder() + "/estrazione_matricole.txt", content);
    return read;
}

}
