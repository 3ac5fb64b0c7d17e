/*
 * Shows the connected clients in a list that is read anew again and again, and warns or removes
 * them. The window holds a copy of the clients and finds rows and the choice in it by position, so
 * a refresh replaces the copy and looks the chosen client up again by number. The buttons lead
 * through one method that carries out the action, tells a failure and refreshes the list. Warning
 * everybody can also start the countdown, whose remaining time is shown here. A static pointer to
 * the open window lets other code ask for a refresh.
 */
#include "norvo/shell/clients_window.h"

#include "common/network.h"
#include "database/clients.h"
#include "database/network/service.h"
#include "kt4/base/date.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/devices/network.h"
#include "kt4/windows/object_calls.h"
#include "norvo/cards/form_values.h"
#include "norvo/session/alerts.h"
#include "norvo/session/buttons.h"
#include "norvo/session/configuration.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"
#include "norvo/shell/login.h"
#include "norvo/shell/tool_window.h"
#include "panels/PDPD.h"

namespace norvo {

using database::Client;

// The kind is the position in the string: 0 gives a blank, 1 gives A, 6 gives S. A kind outside
// the string gets the same sign as 4 and 5.
static char kind_letter(int kind)
{
    constexpr std::string_view letters = " ADF@@S";
    return kind >= 0 && kind < std::ssize(letters) ? letters[static_cast<std::size_t>(kind)] : '@';
}

// The first state that applies wins: a client who isn't logged in shows the question mark even if
// he is busy or leaving.
static char state_sign(const Client& client)
{
    return !client.is_logged_in ? '?' : client.is_leaving ? '!' : client.is_busy ? '%' : ' ';
}

static ListRow row_of(const Client& client)
{
    const auto day = [](DayNumber number) { return date_text(number, date_form::separators); };
    const auto time
        = [](Milliseconds moment) { return time_text(moment, date_form::separators | date_form::seconds); };
    // Blanks at the ends are trimmed before the number follows: kind 1 while busy gives "A% 12",
    // the same kind with nothing to tell gives "A 12".
    const std::string signs {kind_letter(client.kind), state_sign(client)};
    return {{std::string(trim(signs)) + ' ' + std::to_string(client.number), to_utf8(client.name),
                std::to_string(client.requests), time(client.last_request.time), day(client.last_request.day),
                time(client.connected.time), day(client.connected.day),
                client.address ? database::address_text(client.address) : "questo computer",
                client.port ? std::to_string(client.port) : ""},
        client.is_leaving ? RowTone::greyed : RowTone::plain};
}

// What a colleague types who doesn't find this machine by himself, and what may keep him out.
static std::string where_others_get_in()
{
    constexpr std::uint32_t of_this_machine = 127;  // the first of its four numbers
    const int port = database::service_port(configured(configuration::server_port));
    std::vector<NLInterface> interfaces;
    std::string addresses;
    ignore(NLOpenInterfaceList(interfaces), "the ports help all the same");
    for (NLInterface& one : interfaces) {
        if ((one.address.address & 0xFF) == of_this_machine)
            continue;
        NL_setport_to_nladdress(one.address, static_cast<std::uint16_t>(port));
        add_to_list(addresses, NLAddressToString(one.address));
    }
    if (addresses.empty())
        return {};
    return '\n' + MGetString(text_id::CLad, {addresses, std::to_string(port), std::to_string(port - 1)});
}

// Chooses the text by the first obstacle: the archive is held elsewhere, then no service or no
// fingerprint, then colleagues kept out, then passwords switched off. The addresses are added only
// where colleagues are let in; the fingerprint follows in each case where the service listens.
static std::string how_others_get_in()
{
    std::string fingerprint;
    if (!holds_the_archive())
        return MGetString(text_id::CLcl);
    if (!database::service_is_listening() || !database::own_fingerprint(fingerprint).ok())
        return MGetString(text_id::CLno);
    const Code reach = !colleagues_are_let_in() ? text_id::CLlo
        : ZRTNeedsUserName() == passwords_off   ? text_id::CLop
                                                : text_id::CLre;
    return MGetString(reach) + (colleagues_are_let_in() ? where_others_get_in() : "") + '\n'
        + MGetString(text_id::CLfp, {fingerprint});
}

namespace {

class ClientsWindow final : public ToolWindow {
public:
    explicit ClientsWindow(WhenAlone proposed)
        : ToolWindow(id("PDPD"))
        , proposed(proposed)
    {
    }
    ~ClientsWindow() override
    {
        // Another window may have put itself here since; only its own pointer is cleared.
        if (shown == this)
            shown = nullptr;
    }

    // The choice stays with its client when another has left.
    void refresh_client_list()
    {
        // The number is read before the list is replaced, because chosen() points into the old
        // one.
        const std::int32_t number = chosen() ? chosen()->number : 0;
        clients = database::connected_clients();
        const auto same = std::ranges::find(clients, number, &Client::number);
        LBStay(*object_list(record, list), [&] {
            WMSetValue(record, list, std::ssize(clients));
            // Rows count from 1, and 0 stands for no choice: a client found at index 2 is row 3,
            // one who has left gives 0.
            WMSelectRow(record, list, same == clients.end() ? 0 : same - clients.begin() + 1);
        });
        show_state();
    }

    static inline ClientsWindow* shown = nullptr;

private:
    static constexpr Code list = id("LIST");
    static constexpr Code form = id("FM01");
    static constexpr Code buttons = id("butt");
    static constexpr Code counts_down = id("CLO2");
    static constexpr Code minutes = id("MINU");
    static constexpr Code when_alone = id("CLO1");
    static constexpr int all = -1;
    // The values are those that pressed() receives from the row of buttons, so the order here must
    // match it.
    enum Button { refresh = 1, warn, remove, warn_all, remove_all, stop, close };

    FormValues values() const
    {
        FMDesc& shown = *object_form(record, form);
        return {FMKt2Image(shown), &shown};
    }

    // The pointer leads into the copy of the clients and is good only until the next refresh. Null
    // when no row is chosen, or the row lies past the end.
    const Client* chosen() const
    {
        const int row = LBWhich(*object_list(record, list));
        return row >= 1 && row <= std::ssize(clients) ? &clients[static_cast<std::size_t>(row) - 1] : nullptr;
    }

    void install() override
    {
        WMSetField(record, list,
            ListSource {
                .columns = {{"ID", 4, true}, {"Nome", 15}, {"NrReq", 6, true}, {"Ora UA", 8}, {"Data UA", 8},
                    {"Ora <-", 8}, {"Data <-", 8}, {"Indirizzo", 13}, {"Porta", 5, true}},
                .row = [this](int row) {
                    // A row past the end is answered with an empty one instead of a read behind
                    // the last client.
                    return row <= std::ssize(clients) ? row_of(clients[static_cast<std::size_t>(row) - 1])
                                                      : ListRow {};
                }});
    }

    void opened() override
    {
        // The countdown is preset only when the caller has proposed something for its end.
        values().set_number(counts_down, proposed == WhenAlone::nothing ? no : yes);
        values().set_number(minutes, 5);
        values().set_number(when_alone, static_cast<int>(proposed));
        // The countdown's fields can be changed only where the archive is held and the user has
        // the right to send clients away.
        for (const Code field : {counts_down, minutes, when_alone})
            ignore(FMSetOpt(*object_form(record, form), field, forms::field_flag::not_editable,
                       !holds_the_archive() || !may),
                "the form has it");
        FMPrepareDisplay(*object_form(record, form));
        // Made only at the opening: a refresh doesn't renew it, so a change of the service shows
        // when the window is opened again.
        WMSetText(record, id("DOOR"), how_others_get_in());
        refresh_client_list();
        shown = this;
        WM_Focus(window, record, list);
    }

    void each_second() override { refresh_client_list(); }

    void show_state()
    {
        const auto left = countdown_left();
        const long seconds = left ? left->count() : 0;
        // 3725 seconds are shown as 01:02:05. Without a countdown the text is emptied.
        WMSetText(record, id("TMLF"),
            left ? MGetString(text_id::DTIM,
                {formatted("%02ld:%02ld:%02ld", seconds / 3600, seconds / 60 % 60, seconds % 60)})
                 : "");
        // Address 0 is this computer: its client can be warned but not removed with the single
        // button.
        const bool is_another = chosen() && chosen()->address != 0;
        WMEnableButtons(record, buttons,
            button_bit(refresh) | button_bit(warn, may && chosen()) | button_bit(remove, may && is_another)
                | button_bit(warn_all, may) | button_bit(remove_all, may) | button_bit(stop, left.has_value())
                | button_bit(close));
    }

    static Result warn_client(std::int32_t client, const std::string& more = {})
    {
        return ZRTSendMessage(client, from_utf8(MGetString(text_id::SKOL) + more));
    }

    Result warn_everybody() const
    {
        if (values().number(counts_down) != yes)
            return warn_client(all);
        const std::int64_t length = values().number(minutes);
        const Result sent = warn_client(all, ' ' + MGetString(text_id::SKAU, {std::to_string(length)}));
        // The countdown starts only once the message is sent, so that nobody is cut off by one
        // that failed to be announced.
        if (sent.ok())
            start_countdown(
                std::chrono::minutes(length), static_cast<WhenAlone>(values().number(when_alone)));
        return sent;
    }

    // Who works at this computer stays.
    bool everybody_may_go() const
    {
        std::string names;
        for (const Client& client : clients)
            if (client.address != 0)
                names += "\n" + to_utf8(client.name);
        // The question is asked only when there is somebody at another computer to name in it.
        return names.empty() || agreed(MGetString(text_id::CLAL, {names}), "&Scollega tutti");
    }

    Result carry_out(Button button) const
    {
        switch (button) {
        case warn:
            return chosen() ? warn_client(chosen()->number) : Result();
        case remove:
            return chosen() ? ZRTRemoveClient(chosen()->number) : Result();
        case warn_all:
            // An answer above 0 means that nobody is warned and no countdown starts, and it isn't
            // reported as a failure.
            return WMGetWindow(window, record) <= 0 ? warn_everybody() : Result();
        case remove_all:
            return everybody_may_go() ? ZRTRemoveClient(all) : Result();
        case stop:
            stop_countdown();
            return 0;
        default:
            return 0;
        }
    }

    void pressed(Code object, int value, bool) override
    {
        // A click elsewhere, such as on another row, changes only which buttons can be used.
        if (object != buttons)
            return show_state();
        // Returns before the refresh, since the window is about to go.
        if (value == close)
            return set_close_request(record, -1);
        ignore(tell_failure(carry_out(static_cast<Button>(value)), MGetString(text_id::CLNO)), "it is told");
        refresh_client_list();
    }

    const WhenAlone proposed;
    // Read once when the window is made: a right that changes later counts from the next opening.
    const bool may = user_name().starts_with('*') || get_permission(id("CLPD"), right::any);
    std::vector<Client> clients;
};

}

void open_clients(WhenAlone proposed)
{
    open_tool_window(PDPD::window, MGetString(text_id::PDPD), std::make_unique<ClientsWindow>(proposed));
}

void show_clients_anew()
{
    if (ClientsWindow::shown)
        ClientsWindow::shown->refresh_client_list();
}

}
