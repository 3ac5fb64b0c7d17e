/*
 * Turns each line of a contract's file into an OrderLine by walking through the flow's columns.
 * read_lines supplies a FieldReader for each line, and take_field moves one field into its place;
 * quantities and texts are gathered in lists, in the order of their columns.
 */
#include "norvo/partners/contracts/order_lines.h"

namespace norvo::contracts {

// A longer code is refused, while a longer text is cut.
static constexpr std::size_t code_width = 6;
static constexpr std::size_t text_width = 40;

// Every case must take exactly one field, even an unused one, or all columns behind it would
// shift.
static void take_field(OrderLine& line, FileColumn column, FieldReader& fields)
{
    switch (column) {
    case FileColumn::customer:
        line.customer = fields.code(code_width);
        break;
    case FileColumn::destination:
        line.destination = fields.code(code_width);
        break;
    case FileColumn::quantity:
        // A refused quantity is added as 0, so those behind it keep their numbers.
        line.quantities.push_back(fields.quantity());
        break;
    case FileColumn::delivery:
        line.delivery = fields.date();
        break;
    case FileColumn::installation:
        line.installation = fields.date();
        break;
    case FileColumn::delivery_and_installation:
        // One field serves as both dates.
        line.delivery = line.installation = fields.date();
        break;
    case FileColumn::latest_installation:
        line.latest_installation = fields.date();
        break;
    case FileColumn::protocol_date:
        line.protocol_date = fields.date();
        break;
    case FileColumn::order_date:
        line.order_date = fields.date();
        break;
    case FileColumn::number:
        line.number = fields.whole_number();
        break;
    case FileColumn::to_collect:
        line.to_collect = fields.whole_number();
        break;
    case FileColumn::discount:
        line.discount = fields.discount();
        break;
    case FileColumn::text:
        line.texts.push_back(fields.text(text_width));
        break;
    case FileColumn::unused:
        fields.skip();
        break;
    }
}

LinesRead<OrderLine> read_order_lines(
    const std::string& path, std::span<const FileColumn> columns, PartnerJournal& journal)
{
    return read_lines<OrderLine>(path, journal, [&](FieldReader& fields) {
        OrderLine line;
        for (const FileColumn column : columns)
            take_field(line, column, fields);
        return line;
    });
}

}
