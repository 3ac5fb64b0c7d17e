/*
 * Adds a purchase order as an XML document to the outgoing file for one retailer. The agreed names
 * are collected first, then the order is read and its currency checked, and only then does
 * write_document send its parts through one XmlText, which keeps the open elements and with them
 * the indentation. Failures pass back as a Result, and the commit comes only after the last
 * element. SentFile carries the name of a missing setting, the path and the closing words.
 * check_xml_order makes the checks of settings and currency without writing.
 */
#include "norvo/partners/distributor/xml_order.h"

#include "common/errors-sales.h"
#include "common/partners.h"
#include "database/records.h"
#include "kt4/files/path.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/partners/distributor/sent_order.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"
#include "rules/stock.h"

namespace norvo {

using rules::Dec;

static constexpr std::string_view file_name = "telvane.xml";
static constexpr ProgramOption has_xml_retailer {configuration::more_variants, 0x4};

// The head does not matter: the program option alone decides for all orders.
bool takes_xml_orders(stored::ConstPlace)
{
    return is_on(has_xml_retailer);
}

namespace {

// Filled by position in agreed_with_retailer, so both lists must keep the same order.
struct Retailer {
    std::string schema, vendor, vendor_name, retailer, retailer_name, customer_number;
};

// Lines ended by CR, indented by tabs. Texts of cards stay as they are stored: his program wants nothing
// escaped.
class XmlText {
public:
    explicit XmlText(OutFile& file)
        : file(file)
    {
    }

    void open(std::string_view name, std::string_view attribute = {})
    {
        // Written before the name is added, so that the start stands at its parent's depth; close
        // takes the name away first and lands at the same depth.
        line("<" + std::string(name) + std::string(attribute) + ">");
        open_elements.emplace_back(name);
    }
    void close()
    {
        // A copy, because pop_back destroys the string that back refers to.
        const std::string name = open_elements.back();
        open_elements.pop_back();
        line("</" + name + ">");
    }
    void text(const std::string& name, std::string_view value)
    {
        line("<" + name + ">" + std::string(value) + "</" + name + ">");
    }
    void empty(std::initializer_list<std::string_view> names)
    {
        for (const std::string_view name : names)
            line("<" + std::string(name) + " />");
    }
    void group(std::string_view name, std::initializer_list<std::string_view> empty_ones)
    {
        open(name);
        empty(empty_ones);
        close();
    }
    // The next element follows in the same line.
    void empty_without_end(std::string_view name)
    {
        // Without a line end, but the next line still brings its own tabs: they stand between the
        // two elements.
        file.write(std::string(open_elements.size(), '\t') + "<" + std::string(name) + " />");
    }

private:
    void line(const std::string& text) { fa_writeline(file, std::string(open_elements.size(), '\t') + text); }

    // Only referred to: the file must outlive the XmlText.
    OutFile& file;
    // Innermost last. Its size is the number of tabs, so each open needs its close.
    std::vector<std::string> open_elements;
};

struct Totals {
    Dec quantity;
    Dec amount;
};

}

// The agreed names are what a person has typed: one with a "&" would spoil each order.
static std::string as_agreed(std::string_view text)
{
    std::string content;
    // Letter by letter, so that the "&" with which a replacement begins is not replaced again. A
    // ">" stays as it is.
    for (const char letter : in_single_bytes(text))
        content += letter == '&' ? "&amp;"
            : letter == '<'      ? "&lt;"
            : letter == '"'      ? "&quot;"
                                 : std::string(1, letter);
    return content;
}

static Retailer agreed_with_retailer(FirmSettings&& agreed, SentFile& sent)
{
    const auto needed = [&](std::string_view name) { return as_agreed(agreed.needed(name)); };
    // All six are asked for before missing() is read, so a gap in the first does not hide the
    // others from it. An empty sent.at afterwards means that nothing is missing, and callers go by
    // that, not by the Retailer.
    const Retailer retailer {needed("schema"), needed("fornitore"), needed("nome_fornitore"),
        needed("dettagliante"), needed("nome_dettagliante"), needed("cliente")};
    sent.at = agreed.missing();
    return retailer;
}

static std::string in_width(std::string_view text, std::size_t width)
{
    std::string bytes = in_single_bytes(text);
    // Cuts as well as fills, and counts bytes after the conversion: in a width of 4 "PZ" gets two
    // blanks and "CARTONE" becomes "CART".
    bytes.resize(width, ' ');
    return bytes;
}

// The code that the article has with the order's supplier.
static Result suppliers_code(std::string_view code, std::string_view supplier, std::string& found)
{
    const auto article = find_record(DBMG::by_code(code));
    // An article that is not in the archive does not stop the order: these words go out in place
    // of the code. Only a failed reading is an error.
    found = article ? in_width(rules::suppliers_code(article, supplier), 16) : "Codice non trovato";
    return article.failed() ? article.result : Result();
}

static Result write_product(XmlText& document, const OrderOf<Buying>& order, std::size_t place)
{
    const auto& row = order.rows[place];
    std::string code;
    // Before the element is opened, so that a failed reading leaves no half product behind.
    if (const Result found = suppliers_code(row[DBRA::article], order.head[DBAQ::party], code); !found.ok())
        return found;
    document.open("Product");
    document.text("Description", in_width(row[DBRA::description], 40));
    document.text("VendorSKU", code);
    document.text("UnitofMeasure", in_width(row[DBRA::unit], 4));
    // As typed, in the unit that stands just before it, and not converted to pieces.
    document.text("Quantity", row[DBRA::quantity].typed().text());
    document.text("UnitPrice", row[DBRA::net_price].euro.text());
    document.text("ExtendedPrice", row[DBRA::net_total].euro.text());
    document.empty_without_end("Currency");
    // The place in our order, descriptions included: with a description as second row the products
    // are numbered 1 and 3.
    document.text("LineNumber", std::to_string(place + 1));
    document.close();
    return 0;
}

static Totals totals_of(const OrderOf<Buying>& order)
{
    Totals totals;
    for (const auto& row : order.rows) {
        // The same rows that write_document leaves out, so that the amount fits the products
        // listed. The two conditions must change together.
        if (rules::is_description(row[DBRA::article]))
            continue;
        // Quantities are added whatever their units: 2 boxes and 5 pieces make 7.
        totals.quantity = totals.quantity + row[DBRA::quantity].typed();
        totals.amount = totals.amount + row[DBRA::net_total].euro;
    }
    return totals;
}

static void write_head(XmlText& document, const OrderOf<Buying>& order, const Retailer& retailer)
{
    const Totals totals = totals_of(order);
    const DayNumber delivery = order.head[DBAQ::delivery_date];
    document.text("POType", "Velto");
    document.text("PONumber", std::to_string(order.head[DBAQ::number]));
    document.empty({"CatalogID", "MasterPO"});
    document.text("PODate", Kt2DateToISO8601String(order.head[DBAQ::date]));
    document.text("TotalLineItems", totals.quantity.text());
    document.empty({"Promo", "CancelAfter"});
    // Day 0 means no date agreed; the element is written all the same, with nothing in it.
    document.text("RequestedShipDate", delivery == 0 ? "" : Kt2DateToISO8601String(delivery));
    document.open("Vendor");
    document.text("VendorID", retailer.vendor);
    document.text("VendorName", retailer.vendor_name);
    document.empty({"VendorNumber"});
    document.close();
    document.open("Retailer");
    document.text("RetailerID", retailer.retailer);
    document.text("RetailerName", retailer.retailer_name);
    document.text("RetailerCustomerNumber", retailer.customer_number);
    document.close();
    document.open("POTotal");
    document.empty({"Currency"});
    document.text("Amount", totals.amount.text());
    document.close();
}

static void write_terms(XmlText& document, const Retailer& retailer)
{
    // Apart from the customer number under BillTo these elements go out empty, so that the
    // document keeps its full structure.
    document.group("Buyer", {"BuyerName", "BuyerPhone"});
    document.group("Transport",
        {"FOBPoint", "ShippingAgent", "DeliverySpecification", "FreightBillingMethod",
            "TransportationComments"});
    document.open("Terms");
    document.empty({"NetDays", "TermsDescription", "DueDate"});
    document.group("Discounts", {"DiscountPercent", "DiscountDays"});
    document.close();
    document.group("ShipTo",
        {"LocationName", "Attn", "Address1", "Address2", "City", "PostalCode", "Province", "Country",
            "VendorShipToID"});
    document.open("BillTo");
    document.empty(
        {"LocationName", "Attn", "Address1", "Address2", "City", "PostalCode", "Province", "Country"});
    document.text("VendorBillToID", retailer.customer_number);
    document.close();
    document.group("OrderNote", {"Note1"});
    document.empty({"ShippingNote"});
}

static Result write_document(OutFile& file, const OrderOf<Buying>& order, const Retailer& retailer)
{
    fa_writeline(file, "<?xml version=\"1.0\" standalone=\"yes\"?>");
    XmlText document(file);
    document.open("POLoop", " xmlns=\"" + retailer.schema + "\"");
    document.open("PO");
    write_head(document, order, retailer);
    write_terms(document, retailer);
    document.open("Products");
    for (std::size_t i = 0; i < order.rows.size(); ++i) {
        if (rules::is_description(order.rows[i][DBRA::article]))
            continue;
        // Leaves elements open in the text; the caller then does not commit.
        if (const Result written = write_product(document, order, i); !written.ok())
            return written;
    }
    // Closes Products, PO and POLoop, in that order.
    document.close();
    document.close();
    document.close();
    return 0;
}

}

Result norvo::check_xml_order(std::int32_t number, SentFile& sent)
{
    // Called for sent.at alone; the names themselves are not needed yet.
    agreed_with_retailer(FirmSettings("telvane"), sent);
    if (!sent.at.empty())
        return refusal::firm_setting_missing;
    OrderOf<Buying> order;
    // Reads the card plainly: a draft is neither asked about nor refused here, that happens when
    // the file is made.
    const Result result = read_card(number, order);
    return result.ok() ? prices_are_in_euro(order.head) : result;
}

Result crea_file_telvane(std::int32_t number, norvo::SentFile& sent)
{
    using namespace norvo;
    const Retailer retailer = agreed_with_retailer(FirmSettings("telvane"), sent);
    if (!sent.at.empty())
        return refusal::firm_setting_missing;
    std::string folder;
    if (const Result found = outgoing_folder(folder); !found.ok())
        return found;
    sent.path = folder + std::string(file_name);
    OutFile file(sent.path);
    OrderOf<Buying> order;
    // The document names the order by its number, which a draft does not have yet, so drafts are
    // refused without a question.
    Result result = read_sent_order<Buying>(number, order, sent, Drafts::refused);
    if (result.ok())
        result = prices_are_in_euro(order.head);
    // From here on each step runs only if the one before went well, and no text is written before
    // the order has passed its checks.
    if (result.ok())
        result = file.go_on();
    if (result.ok())
        result = write_document(file, order, retailer);
    if (result.ok())
        result = file.commit();
    sent.said = MGetString(text_id::XMOK, {"0", std::string(file_name), zrt_udp.archive_name + "_Out"});
    return result;
}
