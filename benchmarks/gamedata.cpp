// Measures how long the game's tables take to read, and the search for banned words.
#include "base/amf.h"
#include "base/compress.h"
#include "gamedata/Definitions.h"
#include "gamedata/FilterText.h"

#include <benchmark/benchmark.h>
#include <libdeflate.h>

namespace {

// A compressed table like that of the items: 40,000 rows of 12 fields.
const std::string& packedTable() {
    static const std::string packed = [] {
        Value rows = Value::object();
        for (int i = 0; i < 40000; ++i) {
            std::string id = std::to_string(210200000 + i);
            rows.set(id, Value::object({{"name", "物品" + std::to_string(i * 7919 % 40000)},
                                        {"des", "第" + std::to_string(i) + "号物品的说明，使用后恢复一些生命。"},
                                        {"lvl", i % 80},
                                        {"color", i % 7},
                                        {"type", i % 30},
                                        {"part", i % 12},
                                        {"job", i % 4},
                                        {"sex", i % 3},
                                        {"price", std::vector<Value>{i * 31 % 5000}},
                                        {"rate", i / 7.0},
                                        {"jid", i % 300},
                                        {"property", std::vector<Value>{i, 0, i % 9, i % 17}}}));
        }
        return deflate(writeAmf(Value::object({{"bench", rows}})), Deflate::Raw);
    }();
    return packed;
}

// Measures how long the packed table takes to decompress. The benchmark ReadTables also includes the parsing.
void InflateAlone(benchmark::State& state) {
    size_t size = inflate(packedTable(), Deflate::Raw)->size();
    std::string out(size, '\0');
    libdeflate_decompressor* decompressor = libdeflate_alloc_decompressor();
    for (auto _ : state)
        libdeflate_deflate_decompress(decompressor, packedTable().data(), packedTable().size(), out.data(), size,
                                      nullptr);
    libdeflate_free_decompressor(decompressor);
}
BENCHMARK(InflateAlone)->Unit(benchmark::kMillisecond);

// The tables stay in memory until the game ends, so the time to release them isn't measured.
void ReadTables(benchmark::State& state) {
    for (auto _ : state) {
        auto tables = readAmf(*inflate(packedTable(), Deflate::Raw));
        state.PauseTiming();
        tables.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(ReadTables)->Unit(benchmark::kMillisecond);

void FindRow(benchmark::State& state) {
    Definitions::onResCompleteHandlerOBJ(packedTable());
    int64_t id = 0;
    for (auto _ : state) {
        id += 7919;
        benchmark::DoNotOptimize(table("bench")[210200000 + id % 40000]["lvl"].i());
    }
}
BENCHMARK(FindRow);

// Adds 5,000 different words of two Chinese characters.
void addBannedWords() {
    for (char16_t i = 0; i < 5000; ++i) {
        std::string word;
        for (char16_t c : {0x4E00 + i * 37 % 3000, 0x4E00 + i * 101 % 3000}) {  // as UTF-8
            word += static_cast<char>(0xE0 | c >> 12);
            word += static_cast<char>(0x80 | (c >> 6 & 63));
            word += static_cast<char>(0x80 | (c & 63));
        }
        FilterText::addWord(word);
    }
}

// Searches a chat message of 100 characters for 5,000 banned words.
void FindBannedWords(benchmark::State& state) {
    constexpr size_t bytes = 300;
    addBannedWords();
    std::string line;
    while (line.size() < bytes) line += "今天有人一起去打首领吗，村口集合，缺一个道士。";
    line.resize(bytes);
    for (auto _ : state) benchmark::DoNotOptimize(FilterText::getFilterStr(line));
}
BENCHMARK(FindBannedWords)->Unit(benchmark::kMicrosecond);

}  // namespace
