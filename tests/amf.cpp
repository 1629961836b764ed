#include "base/amf.h"
#include "base/compress.h"

namespace {

// Values and their bytes in the AMF3 format. The bytes were worked out by hand: a test that only reads what writeAmf()
// has written wouldn't notice when both make the same mistake.
struct Case {
    const char* name;
    std::string bytes;
    Value value;
};
const Case cases[] = {
    {"null", {1}, {}},
    {"int", std::string("\x04\x81\x00", 3), 128},
    {"negative", std::string("\x04\xff\xff\xff\xff", 5), -1},
    {"real", std::string("\x05\x3f\xf8\0\0\0\0\0\0", 9), 1.5},
    {"text", "\x06\x07剑", "剑"},
    {"list with the same text twice, the second time as a reference",
     "\x09\x05\x01\x06\x03"
     "a\x06" +
         std::string(1, '\0'),
     std::vector<Value>{"a", "a"}},
    {"object", "\x0a\x0b\x01\x03x\x04\x05\x01", Value::object({{"x", 5}})},
    {"bytes", "\x0c\x05hi", Value::bytes("hi")},
};

TEST(Amf, ReadsAndWritesTheFormat) {
    for (const Case& c : cases) {
        auto read = readAmf(c.bytes);
        ASSERT_TRUE(read) << c.name;
        EXPECT_EQ(*read, c.value) << c.name;
        EXPECT_EQ(writeAmf(c.value), c.bytes) << c.name;
    }
}

TEST(Amf, ReadsObjectsOfAClassAndReferences) {
    // A list of three: an object {id: 1} of the class "C", an object {id: 2} of that class, and the first object again
    // as a reference.
    std::string bytes("\x09\x07\x01\x0a\x13\x03\x43\x05id\x04\x01\x0a\x01\x04\x02\x0a\x02", 19);
    auto list = readAmf(bytes);
    ASSERT_TRUE(list);
    EXPECT_EQ((*list)[0].i("id"), 1);
    EXPECT_EQ((*list)[1].i("id"), 2);
    EXPECT_EQ((*list)[2].i("id"), 1);
}

TEST(Amf, RefusesWhatCannotBe) {
    std::string complete =
        writeAmf(Value::object({{"rows", std::vector<Value>{1, "text", 2.5}}, {"x", Value::bytes("abc")}}));
    for (size_t size = 0; size < complete.size(); ++size)
        EXPECT_FALSE(readAmf(complete.substr(0, size))) << "only the first " << size << " bytes";
    EXPECT_FALSE(readAmf("\x09\xff\xff\xff\xff\x01")) << "a list of half a billion values in six bytes";
    EXPECT_FALSE(readAmf("\x06\x04")) << "a reference to a text that hasn't come before";
    std::string nestedLists;
    for (int depth = 0; depth < 100000; ++depth) nestedLists += "\x09\x03\x01";
    EXPECT_FALSE(readAmf(nestedLists)) << "so many lists within each other would overflow the stack";
}

TEST(Compress, RoundTripAndLimits) {
    std::string text(100000, 'x');
    for (Deflate form : {Deflate::Zlib, Deflate::Raw}) {
        std::string packed = deflate(text, form);
        EXPECT_EQ(inflate(packed, form, text.size()), text);
        EXPECT_FALSE(inflate(packed, form, text.size() - 1)) << "longer than the limit";
        EXPECT_FALSE(inflate(packed.substr(0, packed.size() / 2), form)) << "the second half is missing";
    }
}

}  // namespace
