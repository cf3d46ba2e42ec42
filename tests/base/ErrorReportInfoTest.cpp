/*
 * Reads the error report settings from XML and joins them into one text, with a backspace after
 * each field.
 */
#include "base/ErrorReportInfo.h"
#include "base/serializer/XmlStream.h"

#include <gtest/gtest.h>

namespace Kesk::ErrorReportLib::Info {

TEST(ErrorReportInfo, ReadsItsDefaultsAndJoinsItsFields) {
    std::string text = R"(<kesk><ErrorReportInfo type="Info"><Url value="u"/><ErrorReportPage value="a"/>
        <ErrorFileUploadPage value="b"/><SymbolFile value="c"/><DumpFile value=""/></ErrorReportInfo></kesk>)";
    auto info = Serializer::XmlStreamReader(text).Read<ErrorReportInfo>(L"ErrorReportInfo");
    // The 80 and both file names aren't in the XML, so they are defaults; the empty DumpFile still
    // takes its place.
    EXPECT_EQ(MakeCommandLine(info), L"u\b80\ba\bb\bc\b\berror.zip\bCrashCallStack.log\b");
    info.Files = {L"x.log"};
    EXPECT_TRUE(MakeCommandLine(info).ends_with(L".log\bx.log\b"));
}

}
