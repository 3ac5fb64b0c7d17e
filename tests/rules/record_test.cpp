/*
 * Fills customer and terms records through typed fields and reads them back through a view, a
 * repeated field, a group and the raw bytes. The static asserts refuse wrong pairs of record,
 * field and value at compile time. The tests show what becomes of values that are too long or too
 * large, and of a field that lies beyond its bytes.
 */
#include "rules/record.h"

#include "kt4/base/exception.h"
#include "records/DBCF.h"
#include "records/TBPG.h"

#include <gtest/gtest.h>

using rules::Dec;
using rules::LireEuro;

template <class R, class F>
concept Reads = requires(R record, F field)
{
    record[field];
};
template <class F, class V>
concept Takes = requires(Record<DBCF::Stored> record, F field, V value)
{
    record.set(field, value);
};

static_assert(!Reads<Record<TBPG::Stored>, decltype(DBCF::CFCD)>);
// A single Dec doesn't say whether it is lire or euro, and a double could lose its fraction in a
// whole number.
static_assert(!Takes<decltype(DBCF::CFFI), Dec>);
static_assert(!Takes<decltype(DBCF::CFCR), double>);

TEST(Record, gives_back_what_was_set)
{
    Record<DBCF::Stored> customer;
    EXPECT_EQ(DBCF::CFDE.in(customer.bytes())[39], std::byte {' '});
    customer.set(DBCF::CFDE, "Caffè Rossi").set(DBCF::CFCD, "C123456789").set(DBCF::CFPF, true);
    customer.set(DBCF::CFCR, -70000).set(DBCF::CFDN, 40000).set(any_card::has_notes);
    customer.set(DBCF::CFFI, {19363, Dec(1000, 2)}).add(DBCF::CFFI, {1, Dec(5, 1)});

    const RecordView<DBCF::Stored> view = customer;
    EXPECT_EQ(view[DBCF::CFDE], "Caffè Rossi");
    // CFCD keeps six characters and drops the rest. CFCR below stops at the least 16-bit number,
    // where wrapping would make -4464 of -70000.
    EXPECT_EQ(view[DBCF::CFCD], "C12345");
    EXPECT_TRUE(view[DBCF::CFPF]);
    EXPECT_FALSE(view[DBCF::CFPV]);
    EXPECT_EQ(view[DBCF::CFCR], -32768);
    EXPECT_EQ(view[DBCF::CFDN], 40000);
    EXPECT_EQ(view[DBCF::CFFI], LireEuro(19364, Dec(1050, 2)));
    EXPECT_TRUE(view[any_card::has_notes]);
    EXPECT_FALSE(view[any_card::deleted]);
    EXPECT_TRUE(view.blank(DBCF::CFDX));
}

TEST(Record, reaches_repeated_fields_by_index)
{
    Record<TBPG::Stored> terms;
    RecordRef<TBPG::Stored>(terms).set(TBPG::CPI[9], 90);
    EXPECT_EQ(terms[TBPG::CPI0], 90);
}

TEST(Record, reaches_a_group_of_fields_as_a_record)
{
    Record<DBCF::Stored> customer;
    customer[DBCF::totals[2]].add(DBCF::Totals::credit, Dec(1250, 2));
    // The group adds its own place to that of the field: credit of the third group is the eight
    // bytes from 1524.
    EXPECT_EQ(Dec(customer.bytes().subspan(1524, 8)), Dec(125, 1));
    EXPECT_TRUE(customer[DBCF::totals[0]].blank(DBCF::Totals::credit));
}

TEST(Record, refuses_a_field_beyond_its_bytes)
{
    const std::byte few[30] {};
    EXPECT_THROW(RecordView<DBCF::Stored> {few}[DBCF::CFCD], LeaveException);
}

TEST(Record, makes_the_values_of_keys)
{
    EXPECT_EQ(DBCF::by_code("C1").value, "C1    ");
    // A whole code is padded to six places. A beginning isn't, since its blanks would have to
    // match, too.
    EXPECT_EQ(DBCF::by_code.beginning("C1").value, "C1");
    EXPECT_EQ(DBCF::by_tax_code("X").number, 5);
}
