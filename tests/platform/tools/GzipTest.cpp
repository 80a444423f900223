/*
 * Checks the gzip service against Python's gzip module in both directions, passing data through
 * the files "in" and "out" in the test's home folder. Streams unpack data piece by piece, while
 * the compressor and decompressor work on whole buffers. Truncated, damaged and foreign input and
 * buffers that are too small must be reported as failures.
 */
#include "interfaces/IKxGzipService.h"
#include "tests/platform/tools/ToolsTest.h"

#include <fstream>
#include <random>
#include <sstream>

namespace
{

class GzipTest : public ToolsTest
{
protected:
    void SetUp() override
    {
        ToolsTest::SetUp();
        m_pGzip.reset(m_pTools->CreateGzipDecoder());
        // The fixed seed gives the same bytes in each run. With only 16 values they shrink to
        // about half, which still takes many reads to unpack.
        std::mt19937 random(1);
        for (int i = 0; i < 100'000; i++)
            m_data += static_cast<char>(random() % 16);
    }

    // Runs a line of Python over the file "in" and gives what it wrote to the file "out".
    std::string Python(const std::string& input, const std::string& code)
    {
        const std::string folder = m_home.GetFolder().string();
        std::ofstream(folder + "/in", std::ios::binary) << input;
        // The program stands in single quotes for the shell, so the code passed in must not
        // contain any.
        const std::string command =
            "cd " + folder + " && python3 -c 'import gzip; d=open(\"in\",\"rb\").read(); open(\"out\",\"wb\").write(" +
            code + ")'";
        EXPECT_EQ(std::system(command.c_str()), 0);
        std::stringstream output;
        output << std::ifstream(folder + "/out", std::ios::binary).rdbuf();
        return output.str();
    }

    // Reads in awkward pieces. The last result goes to pEnd.
    static std::string ReadAll(IKxGzipStream* pStream, int* pEnd)
    {
        const std::unique_ptr<IKxGzipStream> stream(pStream);
        std::string text;
        char piece[777];
        // A positive result is a number of bytes, 0 the end and a negative one an error. A null
        // stream leaves pEnd as it was.
        while (stream && (*pEnd = stream->Read(piece, sizeof(piece))) > 0)
            text.append(piece, size_t(*pEnd));
        return text;
    }

    std::unique_ptr<IKxGzipService> m_pGzip;
    std::string m_data;
};

}   // namespace

TEST_F(GzipTest, ReadsWhatOthersWrite)
{
    // Two gzip members in a row count as one stream, so reading has to go on after the first one
    // ends.
    const std::string packed = Python(m_data, "gzip.compress(d) + gzip.compress(b\"tail\")");
    int end = -1;
    EXPECT_EQ(ReadAll(m_pGzip->OpenMemory(packed.data(), uint32_t(packed.size())), &end), m_data + "tail");
    EXPECT_EQ(end, 0);
    // The file "out" still holds what Python wrote above.
    EXPECT_EQ(ReadAll(m_pGzip->OpenFile((m_home.GetFolder() / "out").wstring().c_str()), &end), m_data + "tail");
    EXPECT_EQ(end, 0);

    // The half ends within the first member, so some data may come out before the error.
    EXPECT_LT(ReadAll(m_pGzip->OpenMemory(packed.data(), uint32_t(packed.size() / 2)), &end).size(), m_data.size());
    EXPECT_LT(end, 0);
    std::string damaged = packed;
    damaged[packed.size() / 2] ^= 0x55;
    ReadAll(m_pGzip->OpenMemory(damaged.data(), uint32_t(damaged.size())), &end);
    EXPECT_LT(end, 0);
    EXPECT_EQ(m_pGzip->OpenMemory("plain", 5), nullptr);
    EXPECT_EQ(m_pGzip->OpenFile(L"/nowhere"), nullptr);
}

TEST_F(GzipTest, WritesWhatOthersRead)
{
    const std::unique_ptr<IKxGzipCompressor> compressor(m_pGzip->CreateCompressor(-1, 1));
    const std::unique_ptr<IKxGzipDecompressor> decompressor(m_pGzip->CreateDecompressor());
    for (const std::string& data : {std::string(), std::string("x"), m_data})
    {
        const int dataSize = int(data.size());
        // The size goes in as the room available and comes back as the bytes used.
        int size = compressor->GetMaximumSize(dataSize);
        std::string packed(size_t(size), 0);
        ASSERT_TRUE(compressor->Compress(data.data(), dataSize, packed.data(), &size));
        packed.resize(size_t(size));
        EXPECT_EQ(Python(packed, "gzip.decompress(d)"), data);

        std::string again(data.size(), 0);
        size = dataSize;
        ASSERT_TRUE(decompressor->Decompress(packed.data(), int(packed.size()), again.data(), &size));
        EXPECT_EQ(again.substr(0, size_t(size)), data);
        // One byte too few must fail; for the empty text this passes -1.
        size = dataSize - 1;
        EXPECT_FALSE(decompressor->Decompress(packed.data(), int(packed.size()), again.data(), &size));
        // A gzip header and trailer alone take 18 bytes, so five are too few even for empty data.
        size = 5;
        EXPECT_FALSE(compressor->Compress(data.data(), dataSize, packed.data(), &size));
    }
}
