#include "norvo/partners/supplier/updates.h"

#include "common/partners.h"
#include "common/supplier-service.h"
#include "database/client.h"
#include "database/transaction.h"
#include "kt4/windows/file_box.h"
#include "norvo/partners/catalogues/catalogue.h"
#include "norvo/prints/job.h"
#include "norvo/session/company_records.h"

namespace norvo {

using supplier::Channel;
using supplier::ServiceFile;

// Of the panel's choices, in their order
static constexpr ServiceFile files[]
    = {ServiceFile::changes, ServiceFile::catalogue, ServiceFile::stock, ServiceFile::back_orders};
static constexpr Channel channels[] = {Channel::ftp, Channel::http, Channel::chosen_file};

template <class Choice> static std::size_t place_of(Choice choice)
{
    return static_cast<std::size_t>(choice) - 1;
}

// Changes go on from the last ones; who never had any begins with everything.
void SupplierUpdates::start()
{
    ignore(ZRTUpdate_Local_Systatus(zrt_udp.status), "the last copy serves");
    const DayNumber last = company_status()[SYST::last_supplier_update];
    options.wanted = last == 0 ? QVLK::Wanted::catalogue : QVLK::Wanted::changes;
    options.since = last == 0 ? today() : static_cast<DayNumber>(last + 1);
    const auto usual = std::ranges::find(channels, supplier::usual_channel());
    options.channel = static_cast<QVLK::Channel>(usual - std::begin(channels) + 1);
}

void SupplierUpdates::rules()
{
    const bool only_by_http = options.wanted == QVLK::Wanted::back_orders;
    if (only_by_http)
        options.channel = QVLK::Channel::http;
    enable(options.channel, !only_by_http);
    enable(options.tries_first, !only_by_http);
}

static Result choose_file(FileSpec& file)
{
    file = WPU_GetFileBox({{id("TEXT"), "Text File", "txt"}}, MGetString(text_id::EDOF));
    return file.empty() ? Result(database::code::cancelled) : Result();
}

// An update that ended early leaves the day, and what it missed is asked for again.
static Result keep_update_day(DayNumber day)
{
    Transaction transaction;
    Record<SYST::Stored> status;
    Result result = ZRTUpdate_Local_Systatus(status);
    if (result.ok())
        result = ZRTWrite_Systatus(status.set(SYST::last_supplier_update, day));
    if (result.ok())
        result = transaction.commit();
    if (result.ok())
        company_status().set(SYST::last_supplier_update, day);
    return result;
}

static bool is_catalogue(Code kind)
{
    return kind == catalogue::of_service || kind == catalogue::price_list
        || kind == catalogue::second_price_list;
}

Result SupplierUpdates::run(const Options& asked)
{
    const ServiceFile wanted = files[place_of(asked.wanted)];
    const Channel channel = channels[place_of(asked.channel)];
    FileSpec file;
    const Result found = channel == Channel::chosen_file
        ? choose_file(file)
        : supplier::do_quarvel(wanted, channel, asked.since, file);
    if (!found.ok()) {
        if (found != database::code::cancelled && found != stopped_by_caller)
            say_outcome(supplier::failure_of_fetching(found));
        return database::code::cancelled;
    }
    if (wanted == ServiceFile::back_orders) {
        say_outcome(MGetString(text_id::SVBO, {file}));
        return 0;
    }
    const CatalogueOf content
        = wanted == ServiceFile::stock ? CatalogueOf::availability : CatalogueOf::articles;
    return is_catalogue(take_catalogue(file, content, asked.tries_first)) ? keep_update_day(asked.since)
                                                                          : Result();
}

Result quarvel_auto_connect()
{
    const Job job(QVLK::Options::code, MGetString(text_id::SVAU), 0);
    if (!job)
        return database::code::cancelled;
    FileSpec file;
    const Result fetched = supplier::do_quarvel(
        ServiceFile::changes, supplier::usual_channel(), static_cast<DayNumber>(today() - 1), file);
    return fetched.ok() ? import_quarvel(file, CatalogueRun::unprinted, catalogue::of_service) : fetched;
}

}
