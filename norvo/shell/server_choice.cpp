#include "norvo/shell/server_choice.h"

#include "common/errors.h"
#include "common/network.h"
#include "database/engine.h"
#include "database/network/codes.h"
#include "database/network/service.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/files/replace.h"
#include "norvo/cards/list_dialog.h"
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
#include <sstream>

namespace norvo {

// ---- Which one

namespace {

class ServerList final : public ListDialog {
public:
    explicit ServerList(std::span<const server_record> servers)
        : ListDialog(id("LIST"), Purpose::change)
        , servers(servers)
    {
    }

    const server_record* chosen = nullptr;

private:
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
    void row_shown() override { chosen = row() > 0 ? &at(row()) : nullptr; }

    const std::span<const server_record> servers;
};

}

Result XXChooseServer(std::span<const server_record> servers, server_record& chosen)
{
    const ModalMenus menus;
    ServerList list(servers);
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
    const std::size_t colon = named.find(':');
    const auto address = database::address_of_host(named.substr(0, colon));
    server.endpoint = {address.value_or(0), configured_port()};
    const char* const end = named.data() + named.size();
    const bool has_port = colon == std::string::npos
        || std::from_chars(&named[colon + 1], end, server.endpoint.port) == std::from_chars_result {end, {}};
    if (address && has_port)
        return 0;
    GenericAlert(MGetString(text_id::SRVN, {named}), 1, id("fmbt"));
    return refusal::no_archive_found;
}

static std::vector<server_record> search()
{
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
    if (!read_file(program_folder() + "/HostPP", stored).ok() || stored.size() < sizeof(std::uint32_t)) {
        formalert(refusal::no_archive_found);
        return refusal::no_archive_found;
    }
    server.second_port = database::service_port(0);
    server.endpoint = {load_little<std::uint32_t>(stored.data()), database::service_port(server.second_port)};
    return 0;
}

static Result take_one(const std::vector<server_record>& found, server_record& server)
{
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
    const std::string told = database::told_in_search(from_utf8(archive));
    const std::int64_t identity = database::identity_of_archive(path);
    std::vector<server_record> found = search();
    std::erase_if(found, [&](const server_record& other) {
        const bool is_another = identity != 0 && other.identity != 0 && other.identity != identity;
        return other.description != told || is_another;
    });
    if (!found.empty())
        return take_one(found, server);
    GenericAlert(MGetString(text_id::SRVA, {archive}), 1, id("fmbt"));
    return refusal::no_archive_found;
}

// ---- Whether it is the right one. The file has a line for each server: its address, then its fingerprint.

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

static Result remember_key(const std::string& address, const std::string& fingerprint)
{
    std::ostringstream lines;
    std::ifstream known(known_servers_file());
    for (std::string line; std::getline(known, line);)
        lines << line << '\n';
    lines << address << ' ' << fingerprint << '\n';
    return replace_file(known_servers_file(), key_bytes(lines.str()));
}

Result recognise_server(server_record& server)
{
    const std::string address = database::address_text(server.endpoint.address);
    platform::set_busy(true);
    const Result met = database::meet_server(server);
    platform::set_busy(false);
    if (!met.ok())
        return tell_failure(met, MGetString(text_id::SRVX, {address}));
    const std::string place = address + ':' + std::to_string(server.endpoint.port);
    const std::string remembered = remembered_key(place);
    if (remembered == server.fingerprint)
        return 0;
    if (!remembered.empty()) {
        GenericAlert(MGetString(text_id::SRVK, {address, known_servers_file()}), 1, id("fmbt"));
        return database::code::other_server_key;
    }
    if (!agreed(MGetString(text_id::SRVF, {address, server.fingerprint}), "È la &stessa"))
        return database::code::cancelled;
    ignore(tell_failure(remember_key(place, server.fingerprint), MGetString(text_id::SRVM)),
        "he is asked again");
    return 0;
}

}
