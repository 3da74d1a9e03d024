// Draws the chat backgrounds that come with the program, one for each theme in room/RoomTheme.cpp:
// draw_backgrounds FOLDER. They are committed; run it after a change here.
#include <QDir>
#include <QGuiApplication>
#include <QPainter>
#include <QSvgRenderer>

#include <cmath>

namespace {

constexpr QSize size(1080, 1440);
constexpr int shades = 12; // between paper and ink: few keep the files small
constexpr int step = 120;  // from one motif to the next
// The next row stands 60 to the side and 104.4 down, which makes a distance of about 120.4 against
// the 120 within a row.
constexpr double rowHeight = step * 0.87; // so that the next row's motifs, which stand between these, are as far away

// Line drawings in a square of 64
const QString bubble =
    R"svg(<path d="M12 14H52Q58 14 58 20V40Q58 46 52 46H28L16 56V46H12Q6 46 6 40V20Q6 14 12 14Z"/>)svg";
const QString heart =
    R"svg(<path d="M32 54C10 38 6 26 12 17C18 9 28 11 32 20C36 11 46 9 52 17C58 26 54 38 32 54Z"/>)svg";
const QString note =
    R"svg(<path d="M25 48V14L51 8V42"/><ellipse cx="18" cy="49" rx="7" ry="5.5"/><ellipse cx="44" cy="43" rx="7" ry="5.5"/>)svg";
const QString microphone =
    R"svg(<rect x="24" y="6" width="16" height="30" rx="8"/><path d="M14 28C14 50 50 50 50 28M32 45V57M22 57H42"/>)svg";
const QString headphones =
    R"svg(<path d="M11 36V32A21 21 0 0 1 53 32V36"/><rect x="7" y="36" width="11" height="18" rx="5"/><rect x="46" y="36" width="11" height="18" rx="5"/>)svg";
const QString sound = R"svg(<path d="M8 26V38M20 18V46M32 8V56M44 20V44M56 28V36"/>)svg";
const QString cup =
    R"svg(<path d="M12 24H46V36C46 54 12 54 12 36ZM46 28C60 26 58 42 45 42M22 17Q18 11 24 6M34 17Q30 11 36 6"/>)svg";
const QString pot =
    R"svg(<path d="M23 24H42L47 55H18ZM23 24Q32 8 42 24M32 14V8M43 32Q54 26 59 14M20 32Q5 30 9 44Q13 50 19 47"/>)svg";
const QString cloud = R"svg(<path d="M16 48H48A12 12 0 0 0 50 24A16 16 0 0 0 20 20A14 14 0 0 0 16 48Z"/>)svg";
const QString bird = R"svg(<path d="M6 30Q20 16 32 34Q44 16 58 30"/>)svg";
const QString sun =
    R"svg(<circle cx="32" cy="32" r="12"/><path d="M32 6V12M32 52V58M6 32H12M52 32H58M14 14L18 18M46 46L50 50M50 14L46 18M18 46L14 50"/>)svg";
const QString dunes = R"svg(<path d="M2 44Q18 18 36 38Q48 26 62 44M12 54Q32 42 52 54"/>)svg";
const QString palm =
    R"svg(<path d="M34 58C36 44 34 34 31 26M31 26C22 14 10 16 6 25M31 26C22 24 14 31 13 40M31 26C40 12 52 15 58 24M31 26C42 24 49 31 49 40"/>)svg";
const QString leaf = R"svg(<path d="M10 54C10 24 30 8 56 8C56 34 40 54 10 54ZM10 54L42 22"/>)svg";
const QString sprig =
    R"svg(<path d="M32 58V8M32 50C20 48 16 41 16 34C27 35 32 41 32 50C44 48 48 41 48 34C37 35 32 41 32 50M32 30C22 28 19 22 19 16C28 17 32 22 32 30C42 28 45 22 45 16C36 17 32 22 32 30"/>)svg";
const QString flower =
    R"svg(<circle cx="32" cy="32" r="6"/><path d="M32 26C22 12 42 12 32 26M38 30C51 20 57 39 38 34M35 38C45 51 26 57 31 38M28 37C14 45 11 25 26 32"/>)svg";
const QString gem = R"svg(<path d="M18 10H46L58 26L32 56L6 26ZM6 26H58M18 10L24 26L32 56L40 26L46 10"/>)svg";
const QString spark =
    R"svg(<path d="M32 8C34 25 39 30 56 32C39 34 34 39 32 56C30 39 25 34 8 32C25 30 30 25 32 8Z"/>)svg";
// The second square is the first turned by 45 degrees: a side of 36 has half a diagonal of about
// 25.5, so its corners lie at 6.5 and 57.5.
const QString star =
    R"svg(<path d="M14 14H50V50H14ZM32 6.5L57.5 32L32 57.5L6.5 32Z"/><circle cx="32" cy="32" r="8"/>)svg"; // of eight points
const QString crescent = R"svg(<path d="M40 8A25 25 0 1 0 57 42A21 21 0 1 1 40 8Z"/>)svg";
const QString lantern =
    R"svg(<path d="M32 3V10M21 20Q32 4 43 20ZM21 20H43L48 34L43 50H21L16 34ZM25 50H39V57H25ZM16 34H48"/>)svg";
const QString comb = R"svg(<path d="M32 6L54 19V45L32 58L10 45V19ZM32 20L43 26V38L32 44L21 38V26Z"/>)svg";
// Each T mirrors the control point before it, so crest and trough alternate without being written
// out.
const QString waves = R"svg(<path d="M2 24Q12 12 22 24T42 24T62 24M2 40Q12 28 22 40T42 40T62 40"/>)svg";
const QString fish = R"svg(<path d="M6 32C16 16 36 16 47 32C36 48 16 48 6 32ZM47 32L59 22V42ZM18 29V30"/>)svg";
const QString foam =
    R"svg(<circle cx="22" cy="40" r="13"/><circle cx="44" cy="24" r="8"/><circle cx="48" cy="46" r="5"/>)svg";

// The motifs must not be empty, since draw() takes a remainder by their number.
struct Background {
    QColor paper;
    QColor ink;
    QStringList motifs;
};

// The place in the list gives the file number, counted from 0, so bgs0.png to bgs17.png.
// Reordering or inserting entries changes which theme a file belongs to.
QList<Background> backgrounds()
{
    return {
        {"#EAF2FB", "#1976D2", {bubble, microphone, heart, note, cup}},
        {"#E6F6FD", "#0288D1", {cloud, bird, sun}},
        {"#EAF5EB", "#2E7D32", {leaf, sprig, flower}},
        {"#F4ECF8", "#7B1FA2", {star, spark}},
        {"#FCECF2", "#C2185B", {heart, flower, spark}},
        {"#FBECEC", "#C62828", {gem, spark, heart}},
        {"#E4F3F1", "#00796B", {waves, fish, foam}},
        {"#151A2B", "#9FA8DA", {crescent, spark, lantern}},
        {"#FCEEE8", "#D84315", {sun, dunes, bird}},
        {"#FBF5E3", "#946300", {lantern, star, spark}},
        {"#F3EDE9", "#6D4C41", {cup, pot, leaf}},
        {"#ECEEF8", "#303F9F", {comb, spark}},
        {"#EEF2F4", "#455A64", {headphones, bubble, note}},
        {"#1B1B1D", "#B0BEC5", {sound, note, microphone, headphones}},
        {"#F1EDF9", "#5E35B1", {sprig, flower}},
        {"#F1F6E9", "#4B7A29", {leaf, sprig}},
        {"#0C2129", "#80DEEA", {fish, foam, waves}},
        {"#F9F2E4", "#84652F", {palm, dunes, sun}},
    };
}

// Works in two passes, as QPainter can't paint on an indexed image. The motifs are first drawn
// white on black, which records only how much ink each pixel gets; that amount then becomes an
// index into a small palette mixed from paper and ink.
QImage draw(const Background &background)
{
    QImage coverage(size, QImage::Format_Grayscale8);
    coverage.fill(Qt::black);
    QPainter painter(&coverage);
    painter.setRenderHint(QPainter::Antialiasing);
    const auto &motifs = background.motifs;
    int drawn = 0;
    // Goes beyond the lower edge so that motifs cut by it are drawn too: the last row is centred
    // at about y 1462, and its square begins near 1436.
    for (int row = 0; row * rowHeight < size.height() + step; ++row) {
        for (int column = -1; column * step < size.width() + step; ++column, ++drawn) {
            // The drawings have no stroke or fill of their own and inherit them from this group.
            // Columns start at -1, so the 1 added keeps the index from being negative. Each row
            // starts two motifs further on: with three motifs, row 0 begins 0, 1, 2 and row 1
            // begins 2, 0, 1.
            const QString svg =
                R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64"><g fill="none" stroke="#fff" stroke-width="1.9" stroke-linecap="round" stroke-linejoin="round">)svg" +
                motifs[(column + 1 + row * 2) % motifs.size()] + "</g></svg>";
            painter.save();
            // Odd rows move right by half a step, 60. The origin is now the middle of the motif,
            // so the rotation below turns it in place.
            painter.translate(column * step + row % 2 * step / 2, row * rowHeight);
            // The sine takes radians and depends only on the count, so every run gives the same
            // picture. The first motif stands straight and the second is turned by about 9.5
            // degrees.
            painter.rotate(std::sin(drawn * 2.4) * 14); // each is tilted differently, by up to 14 degrees
            // The square of 64 shrinks to 52, which makes the stroke of 1.9 about 1.5 pixels wide.
            QSvgRenderer(svg.toUtf8()).render(&painter, QRectF(-26, -26, 52, 52));
            painter.restore();
        }
    }
    painter.end();

    QImage picture(size, QImage::Format_Indexed8);
    const bool isDark = background.paper.lightness() < 128;
    // The share of ink at full coverage. The darkest or lightest line is thus still at least nine
    // tenths paper.
    const double strength = isDark ? 0.08 : 0.1; // it lies behind words
    for (int shade = 0; shade < shades; ++shade) {
        // Shade 0 is exactly the paper and shade 11 has the full strength. Multiplying by the
        // double first avoids an integer division, which would give 0 for all but the last.
        const double share = strength * shade / (shades - 1);
        // For the first background, red goes from 234 towards 25; a share of 0.1 gives 213.1, so
        // 213.
        const auto mix = [&](int paper, int ink) { return int(std::lround(paper + (ink - paper) * share)); };
        picture.setColor(shade, qRgb(mix(background.paper.red(), background.ink.red()),
                                     mix(background.paper.green(), background.ink.green()),
                                     mix(background.paper.blue(), background.ink.blue())));
    }
    // Both images have one byte per pixel. The division rounds down: 255 becomes 11, 128 becomes
    // 5, and anything under 24 becomes plain paper.
    for (int y = 0; y < size.height(); ++y) {
        const uchar *from = coverage.constScanLine(y);
        uchar *to = picture.scanLine(y);
        for (int x = 0; x < size.width(); ++x)
            to[x] = uchar(from[x] * (shades - 1) / 255);
    }
    return picture;
}

} // namespace

int main(int argc, char *argv[])
{
    QGuiApplication program(argc, argv);
    const QDir folder(program.arguments().value(1, "."));
    int number = 0;
    for (const Background &background : backgrounds())
        draw(background).save(folder.filePath(QString("bgs%1.png").arg(number++)), "PNG", 0); // 0: the smallest file
}
