/*
 * Holds the table of contracts: for each command the columns of its file, the goods that its
 * quantities order, the rows of text and the terms of the orders. flow_of finds the entry, and the
 * code that reads files and makes orders follows it. Goods point to quantities by number, counted
 * from 0 over the quantity columns alone, so a change to the columns must be carried over to the
 * goods.
 */
#include "norvo/partners/contracts/flow.h"

#include <algorithm>
#include <array>

namespace norvo::contracts {

using enum FileColumn;
using Contact = ContractTerms::Contact;
using OwnReference = ContractTerms::OwnReference;

// Orders that the supplier installs at one of the customer's offices.
static constexpr ContractTerms at_offices(std::string_view tag)
{
    // What the flows with these terms share; only the tag differs. A flow that needs a payment, a
    // carrier or another kind of number spells out its own terms below.
    return {.tag = tag,
        .evasion_type = "51",
        .installs = true,
        .contact = Contact::in_one_remark,
        .number = OrderNumber::next};
}

static constexpr Description line_texts[] = {{.words = "", .text = 1}, {.words = "", .text = 2}};
// For files with a single text column, where there is no second text to print.
static constexpr std::span first_text(line_texts, 1);

// ---- Printers of a bank, and what they are refilled with

static constexpr FileColumn printer_columns[]
    = {destination, quantity, quantity, quantity, delivery, installation, text};
// Quantity 0 stands in the file's second column, behind the destination. A line with 5, 0 and 2
// asks for five of "6200" and two of "2090".
static constexpr Goods printers[] = {{.name = "6200", .quantity = 0, .has_warranty = true},
    {.name = "3000", .quantity = 1, .has_warranty = true},
    {.name = "2090", .quantity = 2, .has_warranty = true}};
// Read with the same columns as the printers, so the numbers mean the same places; the third
// quantity has no goods here.
static constexpr Goods refills[] = {{.name = "3000", .quantity = 1}, {.name = "6200", .quantity = 0}};

// ---- Printers and supplies of a manufacturer

static constexpr FileColumn manufacturer_columns[] = {destination, quantity, quantity, quantity, quantity,
    quantity, quantity, quantity, quantity, quantity, quantity, quantity, delivery, text, text};
// Eleven quantity columns, hence 0 to 10. A column put in between would shift all numbers behind
// it.
static constexpr Goods manufacturer_goods[] = {{"P1210", 0}, {"N4525", 1}, {"KitN4525", 2},
    {"qta_neroEPS", 3}, {"qta_gialloEPS", 4}, {"qta_magentaEPS", 5}, {"qta_cianoEPS", 6},
    {"qta_fotoEPS8500", 7}, {"qta_fotoEPS8600", 8}, {"qta_collettoreEPS", 9}, {"cons_al_piano", 10}};

// ---- Public contracts

static constexpr FileColumn generic_columns[] = {destination, quantity, delivery, installation, text};
// Five pieces on a line bring five of the article but one of the service.
static constexpr Goods generic_goods[] = {{.name = "GENERICA", .quantity = 0, .has_service = true}};
// Both values come from the firm's settings, so they are the same for every line of a file.
static constexpr Description tender[] = {{"Codice CIG : ", "cig"}, {"Repertorio : ", "repertorio"}};

static constexpr FileColumn kit_columns[]
    = {customer, destination, quantity, delivery_and_installation, text};
static constexpr Goods kit[] = {{"kit", 0}};
// The line's own text comes first, then two rows that are the same in every order.
static constexpr Description announced[]
    = {{.words = "", .text = 1}, {"PREAVVISO TELEFONICO"}, {"----------------------------------------"}};

static constexpr FileColumn market_columns[] = {destination, quantity, unused, to_collect, delivery,
    installation, latest_installation, text, text, customer, number, protocol_date, order_date, discount};
static constexpr Goods market_goods[]
    = {{.name = "STP_A", .quantity = 0, .remark = "ETH,DOTAZ.TONER 10K, CAVO COLL."}};

// ---- Workstations of a bank, replaced and collected

static constexpr FileColumn workstation_columns[] = {destination, quantity, quantity, quantity, quantity,
    quantity, quantity, quantity, quantity, quantity, quantity, quantity, quantity, quantity, quantity,
    quantity, quantity, quantity, installation, delivery, number};

namespace needs {
// Bit n stands for hardware[n]: keyboard is 0x40, bit 6, and hardware[6] is "KEYBOARD". The two
// lists must be changed together. laptop_to_go adds up to 0x3C, and laptop_on_desk, with keyboard
// and dock, to 0xFC.
enum : std::uint32_t {
    desktop = 1,
    display = 2,
    laptop = 4,
    mouse = 8,
    carrying_case = 0x10,
    lock = 0x20,
    keyboard = 0x40,
    dock = 0x80,
    memory = 0x100,
    second_memory = 0x200,
    laptop_to_go = laptop | mouse | carrying_case | lock,
    laptop_on_desk = laptop_to_go | keyboard | dock
};
}

// The rows aren't in the order of the columns: the fourth takes quantity 16, the last of the 17,
// and 15 comes before 14. With the destination in front, quantity n stands in column n + 2, so
// quantity 7 is the ninth. Two of "ref_dsk_dsk_i" and one of "ref_solo_dsk_i" need three desktops
// and two displays.
static constexpr Goods workstation_goods[] = {
    {"ref_dsk_dsk_i", 0, needs::desktop | needs::display},
    {"ref_dsk_dsk_c_i", 1, needs::desktop | needs::display},
    {"ref_dsk_lap_i", 2, needs::laptop_on_desk | needs::display},
    {"ref_dsk_lap_nd_i", 16, needs::laptop_on_desk},
    {"qta_ref_lap_dsk_i", 3, needs::desktop | needs::display},
    {"qta_ref_lap_lap_i", 4, needs::laptop_to_go},
    {"ref_lap_lap_d_i", 5, needs::laptop_on_desk | needs::display},
    {"ref_solo_dsk_i", 6, needs::desktop},
    {"colonna9", 7, 0, Goods::Told::nothing},
    {"rit_dsk_dsp", 8},
    {"rit_dsk", 9},
    {"rit_lap", 10, 0, Goods::Told::figure},
    {"qta_ref_solo_dsp", 11, needs::display, Goods::Told::figure},
    {"qta_reb_dsk", 12, 0, Goods::Told::figure},
    {"qta_reb_dsk_ram", 13, needs::memory, Goods::Told::figure},
    {"qta_reb_dsk_ram3", 15, needs::second_memory, Goods::Told::figure},
    {"qta_reb_lap", 14, 0, Goods::Told::figure},
};

// ---- All of them

static constexpr Flow flows[] = {
    // Items of SAP documents: see consumables.cpp
    {.command = id("KPZC"),
        .name = "consumabili",
        .columns = {},
        .goods = {},
        .agreed_prices = false,
        .terms = at_offices("CONSUMAB")},
    {.command = id("KPZS"),
        .name = "stampanti",
        .columns = printer_columns,
        .goods = printers,
        .descriptions = first_text,
        .described_on = printed_on::all,
        .agreed_prices = false,
        .terms = at_offices("STAMPANT")},
    {.command = id("KPZR"),
        .name = "reintegro",
        .columns = printer_columns,
        .goods = refills,
        .agreed_prices = false,
        .terms = at_offices("CONSUMAB")},
    {.command = id("XERO"),
        .name = "xerox",
        .columns = manufacturer_columns,
        .goods = manufacturer_goods,
        .descriptions = line_texts,
        .terms = at_offices("XEROX")},
    {.command = id("GNRC"),
        .name = "generica",
        .columns = generic_columns,
        .goods = generic_goods,
        .descriptions = tender,
        .hides_office_code = true,
        .terms = at_offices("")},
    {.command = id("MERC"),
        .name = "vrt2009",
        .columns = kit_columns,
        .goods = kit,
        .descriptions = announced,
        .buys = false,
        .terms = at_offices("VRT2009")},
    {.command = id("MLTS"),
        .name = "mepa",
        .columns = market_columns,
        .goods = market_goods,
        .descriptions = line_texts,
        .reference_text = 2,
        .buys = false,
        .service = "servizio",
        .terms = {.tag = "STP_BRAV",
            .evasion_type = "51",
            .payment = "332",
            .installs = true,
            .contact = Contact::of_destination,
            .own_reference = OwnReference::as_appearance,
            .number = OrderNumber::given}},
    {.command = id("MLPC"),
        .name = "postazioni",
        .columns = workstation_columns,
        .goods = workstation_goods,
        .reference = "-",
        .buys = false,
        .terms = {.tag = "",
            .carriage = "FRANCO",
            .appearance = "SCATOLE",
            .carrier = "BRT",
            .contact = Contact::of_destination,
            .own_reference = OwnReference::as_order_reference,
            .number = OrderNumber::given}},
};

// The command must be in the table or be KPZX, as the entry found is used without a test. KPZX
// gets the entry of KPZC, whose command says KPZC; whoever must tell text from XML has to keep the
// command that was asked for. The reference stays valid, since the table is static.
const Flow& flow_of(Code command)
{
    return *std::ranges::find(flows, command == id("KPZX") ? id("KPZC") : command, &Flow::command);
}

}
