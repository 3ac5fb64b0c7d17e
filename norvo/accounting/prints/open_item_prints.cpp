/*
 * Sends the options of the panel to the function that prints them, and keeps the fields of the
 * panel in step with each other while they are filled in. list_paperte drops the limits that the
 * chosen print doesn't take, works out the side and calls the print. OpenItemPrintsPanel::rules
 * switches fields on and off by the same is_summary, so what is off for a summary is also cleared
 * before it prints. scadenzario_from_form goes past the panel, straight to the schedule of one
 * party.
 */
#include "norvo/accounting/prints/open_item_prints.h"

#include "norvo/accounting/prints/ageing.h"
#include "norvo/accounting/prints/reminders.h"
#include "norvo/accounting/prints/schedules.h"
#include "norvo/accounting/prints/statements.h"
#include "norvo/session/lire_years.h"

namespace norvo {

using enum LIPA::Print;

static bool is_one_of(LIPA::Print print, std::initializer_list<LIPA::Print> prints)
{
    return std::ranges::count(prints, print) > 0;
}

// These take every due date, and every code from the first one on.
static bool is_summary(LIPA::Print print)
{
    return is_one_of(print, {customers_by_age, suppliers_by_age, cash_flow});
}

static Counterpart side_of(LIPA::Print print)
{
    if (print == cash_flow)
        return Counterpart::both;
    // Prints that aren't named here fall to the customers. For archive, suppliers_by_bank,
    // payments and invoices the answer has no effect, since list_paperte doesn't hand them a side.
    return is_one_of(print, {suppliers, suppliers_by_date, supplier_statements, suppliers_by_age})
        ? Counterpart::suppliers
        : Counterpart::customers;
}

void list_paperte(LIPA::Options wanted)
{
    // The options came by value, so clearing them here leaves the fields on the panel as they
    // were.
    if (is_summary(wanted.print)) {
        wanted.dates = {};
        wanted.parties.to.clear();
    }
    // A ranking names these bounds in its heading without applying them, and a ranking by bank is
    // turned into lines, which would apply them. Hence they go before the print is chosen.
    if (wanted.detail != LIPA::Detail::lines)
        wanted.overdue = {};
    const Counterpart side = side_of(wanted.print);
    switch (wanted.print) {
    case archive:
        return listarcpa(wanted);
    case customers:
    case suppliers:
        return listcfpa(wanted, side);
    case customers_by_date:
    case suppliers_by_date:
        return listdate(wanted, side);
    case customer_statements:
    case supplier_statements:
        return listecpa(wanted, side);
    case reminders:
    case reminders_by_agent:
        return listsole(wanted);
    case customers_by_age:
    case suppliers_by_age:
    case cash_flow:
        return listriepa(wanted, side);
    case customers_by_agent:
        return list_schedule_by_agent(wanted);
    case suppliers_by_bank:
        return listscadfobz(wanted);
    case payments:
    case invoices:
        return lista_fatture_pagamenti(wanted);
    }
}

void scadenzario_from_form(std::string_view party)
{
    LIPA::Options wanted;
    // Anything that doesn't start with F, an empty code too, counts as a customer.
    wanted.print = party.starts_with('F') ? suppliers : customers;
    wanted.parties.from = wanted.parties.to = party;
    PrintOrder order = open_items_order();
    // Besides choosing where the print goes, this makes the detailed schedule say so when nothing
    // is open.
    order.to_viewer = true;
    listcfpa(wanted, side_of(wanted.print), order);
}

void OpenItemPrintsPanel::rules()
{
    // A summary has no last customer, nor the first of another print; the others find theirs again.
    if (is_summary(options.print) != is_without_end) {
        // Turns over when the kind of print changes, not between two summaries. With customers 100
        // to 200 chosen, going to cash_flow puts that range aside and brings the one of the
        // summaries; going back swaps them again.
        is_without_end = !is_without_end;
        std::swap(options.parties, other_parties);
    }
    // Comes after the swap, so that the copy lands in the range now shown. A new first code
    // selects that one party until a last one is given.
    if (changed(options.parties.from) && !is_without_end)
        options.parties.to = options.parties.from;
    if (changed(options.agents.from))
        options.agents.to = options.agents.from;
    // A least amount without a greatest one would take nobody.
    if (changed(options.overdue.from)) {
        const rules::LireEuro no_limit = no_overdue_limit();
        auto& [least, most] = options.overdue;
        // Typing 500 as the least sets the greatest to the limit; putting the least back to zero
        // clears that limit too, and zero to zero means no bounds. A greatest amount typed by hand
        // is kept.
        if (least == rules::LireEuro() && most == no_limit)
            most = {};
        else if (least != rules::LireEuro() && most == rules::LireEuro())
            most = no_limit;
    }
    const LIPA::Print print = options.print;
    const bool has_detail = is_one_of(print, {customers, suppliers, suppliers_by_bank});
    enable({options.dates, options.parties.to}, !is_summary(print));
    enable(options.detail, has_detail);
    // Goes by the detail as well as the print, since the bounds are applied to the lines of whole
    // groups, not to instalments or a ranking.
    enable(options.overdue, has_detail && options.detail == LIPA::Detail::lines);
    enable(options.letterhead, is_one_of(print, {reminders, reminders_by_agent}));
    enable({options.own_pages, options.ageing}, is_one_of(print, {customer_statements, supplier_statements}));
    enable(options.conversion, print == archive);
    show(options.conversion, has_lire_years());
}

}
