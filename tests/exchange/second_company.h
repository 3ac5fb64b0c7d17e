// An archive with more than one company.
#pragma once

#include "database/records.h"
#include "norvo/session/company_data.h"
#include "norvo/session/company_records.h"
#include "records/SYST.h"
#include "records/TBMA.h"
#include "records/TBUT.h"
#include "records/TBXF.h"

#include <gtest/gtest.h>

namespace norvo {

// Like the first, with a code and a name of its own.
inline void add_company(const std::string& code, const std::string& name)
{
    // These copy the records of the company now open, so the first one has to be open when this is
    // called.
    ASSERT_GT(store_record(Record<SYST::Stored>(zrt_udp.status), 0), 0);
    ASSERT_GT(store_record(Record<TBXF::Stored>(zrt_udp.fixed_codes), 0), 0);
    Record<TBUT::Stored> company(zrt_udp.company_record);
    // The record number is also the company's number and, below, the count of companies.
    const int number = store_record(company.set(TBUT::UTCO, code).set(TBUT::UTDE, name), 0);
    ASSERT_GT(number, 1);
    ASSERT_GE(ZRTWrite_CmmnData(common_data().set(CMMN::companies, number)), 0);
    ASSERT_GE(ZRTClientSetCurrentAzienda(number), 0);
    // Stored while the new company is current; number 2 gets the code "02". Afterwards the first
    // is current again.
    ASSERT_GT(store_record(Record<TBMA::Stored>().set(TBMA::MACD, "0" + std::to_string(number)), 0), 0);
    ASSERT_GE(ZRTClientSetCurrentAzienda(1), 0);
    ASSERT_GE(upd_zrt_user_data(YearToOpen::current), 0);
}

}
