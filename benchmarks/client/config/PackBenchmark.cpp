/*
 * Times opening a sheet pack of 50,000 creatures, looking up each record for the first time, and
 * looking up one record again and again. All three read the same pack file, which Folder writes on
 * its first call.
 */
#include "client/config/SheetCfgManager.h"
#include "schema/codec/Codec.h"
#include "schema/config/creature.pb.h"
#include "tests/support/ScratchFolder.h"
#include "tools/config/PackWriter.h"

#include <benchmark/benchmark.h>

#include <fstream>

using namespace Ombrin::Common;
using Config::CfgCreatureSheet;

namespace {

constexpr int Count = 50000;

// A sheet of creatures with the ids 1 to Count.
const std::string& Folder() {
    // Statics, so the pack is written once for the whole process, and the folder lasts until the
    // process ends.
    static const ScratchFolder folder;
    static const bool isWritten = [] {
        Ombrin::Tools::Sheet sheet{std::string(Config::GameConfigConst::IntSheetNameStr), {}};
        for (int id = 1; id <= Count; ++id) {
            CfgCreatureSheet creature;
            creature.set_id(id);
            creature.set_level(id % 200);
            creature.mutable_client_info()->set_show_name("a name of the usual length");
            creature.mutable_client_info()->set_art_id(id);
            sheet.records.push_back({id, 1, Ombrin::Encode(creature)});
        }
        // The stream is a temporary that closes at the end of this statement, so the file is
        // complete before anyone opens it.
        std::ofstream(folder / "sheet_config.dat", std::ios::binary)
            << Ombrin::Tools::WriteSheetPack({"pack", {sheet}, {{1, CfgCreatureSheet::descriptor()->full_name()}}});
        return true;
    }();
    (void)isWritten;
    return folder.Path();
}

void OpenPack(benchmark::State& state) {
    const std::string path = Folder() + "/sheet_config.dat";
    for (auto _ : state)
        benchmark::DoNotOptimize(Config::SheetPack(path));
    state.SetLabel("target: under 2 ms for 50,000 records");
}
BENCHMARK(OpenPack)->Unit(benchmark::kMicrosecond);

void FirstLookup(benchmark::State& state) {
    SheetCfgManager sheets;
    sheets.OnInit(Folder());
    int id = 0;
    for (auto _ : state) {
        // Goes through 1 to 50,000 and then back to 1, as the ids have no 0.
        id = id % Count + 1;
        benchmark::DoNotOptimize(sheets.GetSheetConfigByID<CfgCreatureSheet>(id));
        if (id == Count)
            sheets.Clear(), sheets.OnInit(Folder());
    }
}
// One pass fewer than there are records: ids 1 to 49,999 are each asked for once, and the
// reopening at id 50,000 is never timed.
BENCHMARK(FirstLookup)->Iterations(Count - 1);

void LaterLookup(benchmark::State& state) {
    SheetCfgManager sheets;
    sheets.OnInit(Folder());
    // The first pass alone meets a fresh record; the others ask for the same id again.
    for (auto _ : state)
        benchmark::DoNotOptimize(sheets.GetSheetConfigByID<CfgCreatureSheet>(77));
}
BENCHMARK(LaterLookup);

}
