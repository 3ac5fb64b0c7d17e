/*
 * Finds the server that a client shall work with, and makes sure that it is the one it was before.
 * GetServerNum goes by a given name, the configured address, a search in the network and at last a
 * stored file; find_server_of searches for the server of one particular archive. Both fill a
 * server_record, which recognise_server then meets and checks against the fingerprints in a text
 * file of the settings folder. That file also keeps where each archive was last found, so that the
 * question to the user can point out a change.
 */
#include "norvo/shell/server_choice.h"

#include "common/errors.h"
#include "common/network.h"
#include "database/engine.h"
#include "database/network/codes.h"
#include "database/network/service.h"
#include "kt4/base/date.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/files/replace.h"
#include "norvo/cards/list_dialog.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/paths.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"
#include "norvo/session/waiting.h"
#include "norvo/shell/menus.h"
#include "panels/HOST.h"

#include <charconv>
#include <filesystem>
#include <fstream>
#include <functional>
#include <sstream>

namespace norvo {

// ---- Which one

namespace {

// A list over records that it doesn't own: both the span and the chosen pointer lead into the
// caller's servers, which must outlive the dialog.
class ServerList final : public ListDialog {
public:
    explicit ServerList(std::span<const server_record> servers)
        : ListDialog(id("LIST"), Purpose::change)
        , servers(servers)
    {
    }

    const server_record* chosen = nullptr;

private:
    // Rows count from 1, the span from 0; row 0 must not come here.
    const server_record& at(int row) const { return servers[static_cast<std::size_t>(row) - 1]; }

    ListSource source() override
    {
        return {.columns = {{"Server", 24}, {"Archivio", 24}, {"Indirizzo", 16}}, .row = [this](int row) {
                    return ListRow {{name(row), to_utf8(at(row).description),
                        database::address_text(at(row).endpoint.address)}};
                }};
    }
    int rows() const override { return static_cast<int>(servers.size()); }
    std::string name(int row) const override { return to_utf8(at(row).name); }
    void toggle(int) override { set_close_request(record, 1); }
    // The choice follows the row that is shown. Without a row it is null, which XXChooseServer
    // treats like cancelling.
    void row_shown() override { chosen = row() > 0 ? &at(row()) : nullptr; }

    const std::span<const server_record> servers;
};

}

Result XXChooseServer(std::span<const server_record> servers, server_record& chosen)
{
    const ModalMenus menus;
    ServerList list(servers);
    // Without a choice the caller's record stays as it was, so the result has to be looked at
    // before the record.
    if (!list.run(HOST::window, MGetString(text_id::SRVC)) || !list.chosen)
        return database::code::cancelled;
    chosen = *list.chosen;
    return 0;
}

static std::uint16_t configured_port()
{
    return database::service_port(configured(configuration::server_port));
}

static Result take_named(const std::string& named, server_record& server)
{
    // "kasse:4000" is split into the host "kasse" and the port 4000. Without a colon the whole
    // text is the host and the configured port stays.
    const std::size_t colon = named.find(':');
    const auto address = database::address_of_host(named.substr(0, colon));
    server.endpoint = {address.value_or(0), configured_port()};
    const char* const end = named.data() + named.size();
    // The number must reach to the very end of the text: "kasse:4000x" and "kasse:" are both
    // refused.
    const bool has_port = colon == std::string::npos
        || std::from_chars(&named[colon + 1], end, server.endpoint.port) == std::from_chars_result {end, {}};
    if (address && has_port)
        return 0;
    GenericAlert(MGetString(text_id::SRVN, {named}), 1, id("fmbt"));
    return refusal::no_archive_found;
}

static std::vector<server_record> search()
{
    // The bar is full after 18 times 10 ticks. It goes by the time that has passed and not by the
    // number of calls: after 45 ticks it stands at 4.
    constexpr int steps = 18;
    constexpr std::uint32_t ticks_a_step = 10;
    const std::uint32_t start = platform::ticks();
    const ModalMenus menus;
    Open_Please_Wait(MGetString(text_id::SRVR), steps);
    auto servers = ZRTGetServerList(configured(configuration::most_servers), [start] {
        Adjust_Please_Wait(static_cast<int>((platform::ticks() - start) / ticks_a_step));
        return true;
    });
    Close_Please_Wait();
    return servers;
}

// The file's first four bytes are the address.
static Result take_from_file(server_record& server)
{
    platform::beep();
    std::vector<std::byte> stored;
    // A file shorter than an address counts like one that isn't there.
    if (!read_file(program_folder() + "/HostPP", stored).ok() || stored.size() < sizeof(std::uint32_t)) {
        formalert(refusal::no_archive_found);
        return refusal::no_archive_found;
    }
    // The file has no ports, so both are derived: the second one from 0, the endpoint's from the
    // second.
    server.second_port = database::service_port(0);
    server.endpoint = {load_little<std::uint32_t>(stored.data()), database::service_port(server.second_port)};
    return 0;
}

static Result take_one(const std::vector<server_record>& found, server_record& server)
{
    // Needs at least one server, which both callers check. A single one is taken without a
    // question.
    server = found[0];
    return found.size() == 1 ? Result() : XXChooseServer(found, server);
}

Result GetServerNum(const std::string& named, server_record& server)
{
    server = {};
    if (!named.empty())
        return take_named(named, server);
    server.endpoint
        = {static_cast<std::uint32_t>(configured(configuration::server_address)), configured_port()};
    // Address 0 means that none is configured, and only then is the network searched.
    if (server.endpoint.address != 0)
        return 0;
    const std::vector<server_record> found = search();
    if (found.empty())
        return take_from_file(server);
    return take_one(found, server);
}

Result find_server_of(const std::string& path, server_record& server)
{
    const std::string archive = std::filesystem::path(path).stem();
    // The name is brought into the form that the servers' descriptions are compared in.
    const std::string told = database::told_in_search(from_utf8(archive));
    const std::int64_t identity = database::identity_of_archive(path);
    std::vector<server_record> found = search();
    std::erase_if(found, [&](const server_record& other) {
        // An identity of 0 is unknown and excludes nobody. If the archive has 5, a server with 7
        // is dropped, while one with 0 stays as long as its description fits.
        const bool is_another = identity != 0 && other.identity != 0 && other.identity != identity;
        return other.description != told || is_another;
    });
    if (!found.empty())
        return take_one(found, server);
    GenericAlert(MGetString(text_id::SRVA, {archive}), 1, id("fmbt"));
    return refusal::no_archive_found;
}

// ---- Whether it is the right one. The file has a line for each server: its address, then its fingerprint;
// and one for each archive: where it was found last, when, and its name.

static std::string known_servers_file()
{
    return settings_folder() + "/server-conosciuti.txt";
}

static std::string remembered_key(const std::string& address)
{
    std::ifstream known(known_servers_file());
    for (std::string line; std::getline(known, line);)
        if (line.starts_with(address + ' '))
            return std::string(trim(std::string_view(line).substr(address.size())));
    return {};
}

// In place of those lines that the procedure names.
static Result remember(
    const std::string& new_line, const std::function<bool(const std::string&)>& is_replaced)
{
    // The file is written anew as a whole: the lines that stay in their order, then the new one. A
    // file that doesn't exist yet reads as empty.
    std::ostringstream lines;
    std::ifstream known(known_servers_file());
    for (std::string line; std::getline(known, line);)
        if (!is_replaced(line))
            lines << line << '\n';
    lines << new_line << '\n';
    return replace_file(known_servers_file(), key_bytes(lines.str()));
}

static Result remember_key(const std::string& address, const std::string& fingerprint)
{
    // Nothing is replaced, only added: recognise_server comes here only when no key is known for
    // this address.
    return remember(address + ' ' + fingerprint, [](const std::string&) { return false; });
}

namespace {

struct PlaceOfArchive {
    std::string place;  // empty: it was never found
    std::string day;
};

}

static constexpr std::string_view of_archive = "archivio ";

// The name is all that follows the day: another archive's may end with it.
static bool is_about(const std::string& line, const std::string& archive)
{
    if (!line.starts_with(of_archive))
        return false;
    // In "archivio P D Rossi" the blanks after P and D are found at 10 and 12, and the name is the
    // rest from 13. Place and day count as one word each, while the name may have blanks in it.
    const std::size_t day = line.find(' ', of_archive.size());
    const std::size_t name = day == line.npos ? day : line.find(' ', day + 1);
    return name != line.npos && line.substr(name + 1) == archive;
}

static PlaceOfArchive last_place_of(const std::string& archive)
{
    PlaceOfArchive last;
    std::ifstream known(known_servers_file());
    // Reads on to the end, so the last fitting line would count if there were several.
    for (std::string line; std::getline(known, line);)
        if (is_about(line, archive))
            std::istringstream(line.substr(of_archive.size())) >> last.place >> last.day;
    return last;
}

static void remember_place(const std::string& archive, const std::string& place)
{
    const std::string day = day_in_words(today());
    const PlaceOfArchive last = last_place_of(archive);
    // The file is written only when the place or the day has changed, and not at all for an
    // archive without a name.
    if (!archive.empty() && (last.place != place || last.day != day))
        ignore(remember(std::string(of_archive) + place + ' ' + day + ' ' + archive,
                   [&](const std::string& line) { return is_about(line, archive); }),
            "then a stranger is told apart by his key alone");
}

// Who finds another server than yesterday's should look twice.
static std::string question_about(
    const server_record& server, const std::string& archive, const std::string& place)
{
    const std::string address = database::address_text(server.endpoint.address);
    const PlaceOfArchive last = last_place_of(archive);
    // The plain question is for an archive that has no name, was never found before or is where it
    // was. Otherwise the old place and its day are shown beside the new address.
    return archive.empty() || last.place.empty() || last.place == place
        ? MGetString(text_id::SRVF, {address, server.fingerprint})
        : MGetString(text_id::SRVO, {archive, last.place, last.day, address, server.fingerprint});
}

Result recognise_server(server_record& server)
{
    const std::string address = database::address_text(server.endpoint.address);
    platform::set_busy(true);
    // Comes before all comparing, since the fingerprint and the description are read from the
    // record after this call.
    const Result met = database::meet_server(server);
    platform::set_busy(false);
    if (!met.ok())
        return tell_failure(met, MGetString(text_id::SRVX, {address}));
    // The user's own server needs no question, and nothing is written down about it.
    if (database::is_own_server(server, settings_folder() + "/server.key"))
        return 0;
    // The port is part of the key, so two servers at one address are remembered apart.
    const std::string place = address + ':' + std::to_string(server.endpoint.port);
    const std::string remembered = remembered_key(place);
    const std::string archive = to_utf8(server.description);
    if (remembered == server.fingerprint) {
        remember_place(archive, place);
        return 0;
    }
    // A known place with another key is refused without a question, and nothing is remembered. The
    // alert names the file that has the old line.
    if (!remembered.empty()) {
        GenericAlert(MGetString(text_id::SRVK, {address, known_servers_file()}), 1, id("fmbt"));
        return database::code::other_server_key;
    }
    if (!agreed(question_about(server, archive, place), "È la &stessa"))
        return database::code::cancelled;
    // If the key can't be written, the user is told and the work goes on.
    ignore(tell_failure(remember_key(place, server.fingerprint), MGetString(text_id::SRVM)),
        "he is asked again");
    // Only after the question: written earlier, the new place would already be the last one, and
    // question_about could no longer see a change.
    remember_place(archive, place);
    return 0;
}

}
