/*
 * Fetches whole files and single stock figures from the supplier's servers. For a file, a
 * ServiceRequest settles server, path and local name at once, fetch() brings the download into the
 * program's folder, and make_update() rewrites it with a leading mark line and deletes the
 * download; do_quarvel runs them in that order. For stock, ask_stock has one web request sent for
 * each code that isn't empty, until the server itself fails, and read_stock takes two figures from
 * a reply. Both ways wait for the network work and pass progress through a callback set on a copy
 * of the session.
 */
#include "norvo/partners/supplier/service.h"

#include "common/errors-warehouse.h"
#include "common/supplier-service.h"
#include "kt4/base/text.h"
#include "kt4/files/replace.h"
#include "norvo/exchange/out_file.h"
#include "norvo/exchange/side_work.h"
#include "norvo/session/alerts.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/paths.h"
#include "norvo/session/program_options.h"
#include "rules/amounts.h"

#include <algorithm>

namespace norvo::supplier {

Channel usual_channel()
{
    switch (dati_conf_qvlk().digit(LinkSettings::download_channel)) {
    case '1':
        return Channel::ftp;
    case '2':
        return Channel::http;
    default:
        return Channel::chosen_file;
    }
}

// ---- His servers

static Kt2InetSession server(
    const LinkSettings& settings, TransferKind kind, const std::array<LinkSettings::Line, 3>& lines)
{
    return {kind, settings.text(lines[0]), settings.text(lines[1]), settings.text(lines[2]), {}};
}

Kt2InetSession ftp_server(const LinkSettings& settings)
{
    return server(settings, TransferKind::ftp,
        {LinkSettings::ftp_host, LinkSettings::ftp_user, LinkSettings::ftp_password});
}

Kt2InetSession http_server(const LinkSettings& settings)
{
    return server(settings, TransferKind::http,
        {LinkSettings::http_host, LinkSettings::http_user, LinkSettings::http_password});
}

std::string our_number(const LinkSettings& settings)
{
    constexpr std::size_t width = 6;
    // Always six characters: 12345678 becomes 123456, and 123 gets three blanks behind it. File
    // names and requests are built with it, blanks included.
    std::string number = settings.text(LinkSettings::customer_code).substr(0, width);
    number.resize(width, ' ');
    return number;
}

// ---- Files

static std::string name_of(ServiceFile wanted, const LinkSettings& settings, DayNumber since)
{
    const std::string_view beginning = wanted == ServiceFile::changes ? "UPD_List"
        : wanted == ServiceFile::catalogue                            ? "List"
        : wanted == ServiceFile::stock                                ? "disp"
                                                                      : "back";
    const CalendarDate day = calendar_date(since);
    // The catalogue for number 123456 and 5 March 2001 is List123456_05-03-2001.txt.
    return formatted(
        "%s%s_%02d-%02d-%04d.txt", beginning, our_number(settings), day.day, day.month, day.year);
}

// Back orders have an access code of their own.
static std::string request_for(ServiceFile wanted, const LinkSettings& settings, DayNumber since)
{
    const std::string us = "&cocl=" + our_number(settings) + "&sec=";
    if (wanted == ServiceFile::back_orders) {
        // An empty setting falls back on the built-in code.
        const std::string code = FirmSettings("servizio").value("codice_inevasi");
        return "/jde_interop/download_backorder.asp?Object=BACKORDER" + us + (code.empty() ? "QZMV" : code);
    }
    const std::string file = "/jde_interop/downldman.asp?format=ASCII&object="
        + std::string(wanted == ServiceFile::stock ? "STOCK" : "INDEX") + "&zip=NO&silent=YES&store=YES" + us
        + settings.text(LinkSettings::access_code);
    // Changes and catalogue ask for the same INDEX and differ in the date alone: the catalogue has
    // a fixed one, the changes the caller's. Stock is asked without a date.
    return wanted == ServiceFile::stock ? file
                                        : file + "&data="
            + (wanted == ServiceFile::catalogue ? "01/01/1999" : date_text(since, date_form::separators));
}

// The folder of what has come from him, beside the archive.
static Result get_quarvel_in_fspec(FileSpec& folder)
{
    if (const Result found = incoming_folder(folder); !found.ok())
        return found;
    return FACreateOrFindDirectory(folder + "QuarVel", true, &folder);
}

static std::string_view first_line_end(std::string_view text)
{
    // The mark line put before the text gets the same end as the text's first line: two characters
    // for CR LF, else one. A text without a line end gives an empty view.
    const std::size_t end = std::min(text.find_first_of("\r\n"), text.size());
    return text.substr(end, text.substr(end).starts_with("\r\n") ? 2 : 1);
}

ServiceRequest::ServiceRequest(ServiceFile wanted, Channel channel, DayNumber since)
    : wanted(wanted)
    , folder(program_folder() + '/')
{
    const LinkSettings& settings = dati_conf_qvlk();
    // Any channel but FTP is taken to the web server, chosen_file too.
    const bool is_ftp = channel == Channel::ftp;
    server = is_ftp ? ftp_server(settings) : http_server(settings);
    name = name_of(wanted, settings, since);
    path = is_ftp ? settings.text(LinkSettings::ftp_folder) + name : request_for(wanted, settings, since);
    // Comes after path is built: the server is asked for the name as it was formed, while a slash
    // would divide the local one. A/1 stays so in the path and is A-1 here.
    std::ranges::replace(name, '/', '-');  // of our number, which anybody may have typed
}

Result ServiceRequest::fetch(const CopyProgress& progress) const
{
    if (server.host.empty())
        return refusal::supplier_service_missing;
    Kt2InetSession watched = server;
    watched.progress = progress;
    return server.kind == TransferKind::ftp
        ? Kt2INET_FTPGetFileEx(watched, path, folder, name)
        : Kt2INET_HTTPGetFile(watched, path, folder + name, file_mode::replace_old);
}

Result ServiceRequest::make_update(const FileSpec& update) const
{
    std::vector<std::byte> content;
    if (const Result read = read_file(folder + name, content); !read.ok())
        return read;
    const std::string_view text(reinterpret_cast<const char*>(content.data()), content.size());
    // The mark in the first line tells stock from the other files: QVDS or QVGT.
    const std::string head
        = (wanted == ServiceFile::stock ? "QVDS" : "QVGT") + std::string(first_line_end(text));
    NewFile file;
    Result made = file.create(update);
    // The first failure passes through the remaining steps. The update takes its place only when
    // mark and text are both written.
    for (const std::string_view part : {std::string_view(head), text})
        if (made.ok())
            made = file.append(std::as_bytes(std::span(part)));
    if (made.ok())
        made = file.take_place();
    // Deleted last, so a failure before this leaves the download where it was.
    if (made.ok())
        ignore(FADelete(folder + name), "the next one takes its place");
    return made;
}

Result do_quarvel(ServiceFile wanted, Channel channel, DayNumber since, FileSpec& update)
{
    const ServiceRequest request(wanted, channel, since);
    const Result fetched
        = transfer_while_waiting([request](const CopyProgress& progress) { return request.fetch(progress); });
    if (!fetched.ok())
        return fetched;
    FileSpec incoming;
    // Without an incoming folder the update goes into the program's own, so that what was fetched
    // isn't lost. update names the target even if writing it then fails.
    update = get_quarvel_in_fspec(incoming).ok() ? incoming + request.file_name()
                                                 : program_folder() + "/temp_qvgt.txt";
    return request.make_update(update);
}

std::string failure_of_fetching(Result failure)
{
    if (failure == file_error::not_found)
        return MGetString(text_id::SVNN);
    const std::string why = failure_in_words(failure);
    return MGetString(text_id::SVER, {std::to_string(failure.code), why.empty() ? "no resp info!" : why});
}

// ---- Single articles

static bool has_server(const LinkSettings& settings)
{
    return !settings.text(LinkSettings::http_host).empty()
        && !settings.text(LinkSettings::availability_path).empty();
}

bool offers_stock()
{
    return is_on(program_option::supplier_link) && has_server(dati_conf_qvlk());
}

static bool is_number(std::string_view text)
{
    return text.find_first_not_of("0123456789+-., ") == text.npos;
}

// A text without tabs says that he has none. An empty one, or a page for people, says nothing.
std::optional<SupplierStock> read_stock(std::string_view reply, int decimals)
{
    std::string_view line = reply.substr(0, reply.find_first_of("\r\n"));
    if (trim(line).empty() || trim(line).starts_with('<'))
        return {};
    std::array<rules::Dec, 3> figures;
    for (std::size_t i = 0; i < figures.size() && !line.empty(); ++i) {
        // The field before the first tab is skipped, the next two are the figures: a line of A12,
        // 5 and 20 gives 5 and 20. With no tab the loop ends after the first field, and both
        // figures keep their initial value.
        const std::string_view field = line.substr(0, line.find('\t'));
        line.remove_prefix(std::min(field.size() + 1, line.size()));
        if (i == 0)
            continue;
        if (!is_number(field))
            return {};
        figures[i] = rules::Dec::typed(trim(field));
    }
    return SupplierStock {figures[1].at(decimals), figures[2].at(decimals)};
}

namespace {

struct Replies {
    Result result;  // the first failure
    // One place for each code, in their order. A place stays empty where nothing was asked or the
    // request failed.
    std::vector<std::optional<std::string>> texts;
};

}

// Not this article alone, but none.
static bool concerns_server(Result failure)
{
    // Failures that the next code would meet too. ask_all stops at them instead of trying on.
    return failure == transfer_error::no_connection || failure == transfer_error::login_refused
        || failure == transfer_error::not_installed || failure == stopped_by_caller;
}

static Result get_disponibilita_from_qvel(
    const Kt2InetSession& server, const std::string& path, std::optional<std::string>& reply)
{
    std::vector<std::byte> data;
    Result got = Kt2INET_HTTPGetData(server, path, data);
    // The request is for one code, so what isn't found is the article and not the service.
    if (got == file_error::not_found)
        got = refusal::not_known_to_service;
    if (got.ok())
        reply.emplace(reinterpret_cast<const char*>(data.data()), data.size());
    return got;
}

// As a code stands in an address, where these letters mean something else.
static std::string in_address(std::string_view code)
{
    std::string escaped;
    // Fewer letters than my_canonicalize_url escapes: a blank stays a blank here. The four are
    // ASCII, so a signed char does no harm. A plus becomes %2B.
    for (const char letter : code)
        escaped += std::string_view("%&+?").find(letter) == std::string_view::npos
            ? std::string(1, letter)
            : formatted("%%%02X", static_cast<int>(letter));
    return escaped;
}

static Replies ask_all(Kt2InetSession server, const std::string& path, const std::vector<std::string>& codes,
    const CopyProgress& progress)
{
    Replies replies {0, std::vector<std::optional<std::string>>(codes.size())};
    for (std::size_t i = 0; i < codes.size(); ++i) {
        // Counts codes, not bytes: during the third of ten it reports 2 of 10.
        server.progress = [&](std::int64_t, std::int64_t) { return progress(i, codes.size()); };
        // An empty code is never sent, but counts as a failure.
        const Result asked = codes[i].empty()
            ? Result(refusal::no_code_for_service)
            : get_disponibilita_from_qvel(server, path + in_address(codes[i]), replies.texts[i]);
        // The first failure is kept, while the codes after it are still asked unless the server
        // itself is the trouble.
        if (replies.result.ok())
            replies.result = asked;
        if (concerns_server(asked))
            break;
    }
    return replies;
}

Result ask_stock(const std::vector<std::string>& codes, std::vector<std::optional<SupplierStock>>& answers)
{
    // Sized before the first return, so the caller finds one place for each code even on failure.
    answers.assign(codes.size(), {});
    const LinkSettings& settings = dati_conf_qvlk();
    if (!has_server(settings))
        return refusal::supplier_service_missing;
    // Handed to wait_for as the answer of a work that hangs. It needs its full number of empty
    // texts, because the loop below goes by the codes.
    const Replies hung {transfer_error::broken_off, std::vector<std::optional<std::string>>(codes.size())};
    Replies replies = wait_for(
        SideWork<Replies>(
            [server = http_server(settings), codes, path = settings.text(LinkSettings::availability_path)](
                const CopyProgress& progress) { return ask_all(server, path, codes, progress); }),
        hung);
    for (std::size_t i = 0; i < codes.size(); ++i) {
        if (!replies.texts[i])
            continue;
        // Replies that came are read even if another code failed, so a failure can go with usable
        // answers.
        answers[i] = read_stock(*replies.texts[i], rules::settings().quantity_decimals);
        // An unreadable reply is told only if no failure is noted yet.
        if (!answers[i] && replies.result.ok())
            replies.result = refusal::service_unintelligible;
    }
    return replies.result;
}

}
