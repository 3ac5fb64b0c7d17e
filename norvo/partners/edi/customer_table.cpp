/*
 * Turns a tab-divided program file into a map from customer to fields. read_customer_table skips
 * empty lines and those that begin with '#', cuts the rest with fields_of and keys them by the
 * first field in capitals.
 */
#include "norvo/partners/edi/customer_table.h"

#include "kt4/base/text.h"
#include "norvo/exchange/fixed_formats.h"

namespace norvo::edi {

static std::vector<std::string> fields_of(std::string_view line)
{
    std::vector<std::string> fields;
    // A tab at the end gives one more empty field, and an empty line gives one field, so
    // fields.front() below has something to return.
    for (std::size_t end = 0; end != line.npos; line.remove_prefix(end == line.npos ? 0 : end + 1)) {
        end = line.find('\t');
        fields.emplace_back(trim(line.substr(0, end)));
    }
    return fields;
}

CustomerTable read_customer_table(std::string_view file_name)
{
    CustomerTable table;
    for (const std::string& line : lines_of_program_file(file_name)) {
        if (line.empty() || line.front() == '#')
            continue;
        std::vector<std::string> fields = fields_of(line);
        const std::string customer = utf8_to_capitals(fields.front());
        fields.erase(fields.begin());
        table.emplace(customer, std::move(fields));
    }
    return table;
}

bool is_yes(const std::vector<std::string>& fields, std::size_t place)
{
    return place < fields.size() && (fields[place].starts_with('S') || fields[place].starts_with('s'));
}

}
