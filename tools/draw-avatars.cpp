// Draws the avatars that come with the program. They are committed, so after a change here build and run it again:
// cmake --build build/dev --target draw_avatars && build/dev/bin/draw_avatars assets/avatars
#include <QDir>
#include <QGuiApplication>
#include <QPainter>
#include <QSvgRenderer>

namespace {

// The gradient runs from light at the top left to full at the bottom right, and the rect covers
// the whole 256 by 256 field, so this piece must come first in a portrait or it would paint over
// the rest. The faint white circle lies behind the head. The gradient is found by its id "g", so
// one picture can hold only one ground. The strings need the svg delimiter because url(#g)"
// contains the two characters that would end a plain raw string.
QString ground(const char *light, const char *full)
{
    return QString(R"svg(<linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop offset="0" stop-color="%1"/>
        <stop offset="1" stop-color="%2"/></linearGradient><rect width="256" height="256" fill="url(#g)"/>
        <circle cx="128" cy="120" r="92" fill="#ffffff" fill-opacity=".18"/>)svg")
        .arg(light, full);
}

// The data is SVG path text in the 256 by 256 coordinates that the pieces share. What is passed as
// more lands inside the tag as it is, so it must be complete attributes, such as
// fill-opacity=".10".
QString path(const QString &color, const char *data, const char *more = "")
{
    return QString(R"svg(<path fill="%1" d="%2" %3/>)svg").arg(color, data, more);
}

// Takes a centre and two radii, not a width and height. Each arg() fills the lowest marker still
// left, so the calls must stay in the order of the numbers. A plain %2 writes a double with a
// decimal point whatever the locale, which SVG needs: 6.5 stays 6.5.
QString oval(const QString &color, double x, double y, double rx, double ry, const char *more = "")
{
    return QString(R"svg(<ellipse fill="%1" cx="%2" cy="%3" rx="%4" ry="%5" %6/>)svg")
        .arg(color)
        .arg(x)
        .arg(y)
        .arg(rx)
        .arg(ry)
        .arg(more);
}

// fill="none" is needed because SVG fills a path with black unless told otherwise, which would
// turn open curves such as mouths and brows into solid shapes. Several strokes can share one call,
// each starting with its own M.
QString line(const QString &color, double width, const char *data)
{
    return QString(
               R"svg(<path fill="none" stroke="%1" stroke-width="%2" stroke-linecap="round" stroke-linejoin="round" d="%3"/>)svg")
        .arg(color)
        .arg(width)
        .arg(data);
}

// The shirt stands on the lower edge of the picture and rises to y 190 in the middle, where the
// neck of head() meets it.
QString shoulders(const QString &shirt)
{
    return path(shirt, "M24 256C26 206 70 190 128 190S230 206 232 256Z");
}

// The neck curves down to y 202, 12 below the top of the shirt, so drawn after shoulders() it
// makes the neckline. The ears sit at x 80 and 176, exactly on the sides of the head oval (128
// less and plus 48), and the oval comes last to hide their inner halves. Hair, beards and hats are
// fitted to this oval, which spans x 80 to 176 and y 60 to 168.
QString head(const QString &skin)
{
    return path(skin, "M106 150H150V190C150 206 106 206 106 190Z") +
           path("#000000", "M106 166C118 178 138 178 150 166V176C138 188 118 188 106 176Z", "fill-opacity=\".10\"") +
           oval(skin, 80, 120, 9, 12) + oval(skin, 176, 120, 9, 12) + oval(skin, 128, 114, 48, 54);
}

// Eyes and cheeks mirror each other about x 128, but both glints are moved the same way, 1.6 right
// and 2.4 up, as if from one light. The cheeks are translucent so that they suit each skin colour.
// An empty mouth gives a path without data, which draws nothing; grin() relies on that.
QString face(const char *mouth = "M112 138Q128 154 144 138")
{
    return oval("#2B2B33", 110, 116, 5, 6.5) + oval("#2B2B33", 146, 116, 5, 6.5) +
           oval("#ffffff", 111.6, 113.6, 1.6, 1.6) + oval("#ffffff", 147.6, 113.6, 1.6, 1.6) +
           oval("#F0506E", 98, 132, 8, 5, "fill-opacity=\".28\"") +
           oval("#F0506E", 158, 132, 8, 5, "fill-opacity=\".28\"") + line("#2B2B33", 4.5, mouth);
}

// The usual mouth is a stroke in #2B2B33, which would hardly show on a black beard, so this leaves
// it out and fills a white shape instead. It must come after beard(), which covers the same place.
QString grin() // seen in a beard
{
    return face("") + path("#FFFFFF", "M113 141Q128 145 143 141Q139 155 128 155T113 141Z");
}

// The colour is passed apart from the hair, so it can differ: the portrait with long gold hair
// takes a darker tone here to stand out from the skin.
QString brows(const QString &hair)
{
    return line(hair, 4.5, "M101 101Q109 95 117 100M139 100Q147 95 155 101");
}

// The lenses have a radius of 16 around x 109 and 147, so their inner edges are at 125 and 131 and
// their outer ones at 93 and 163. The bridge and the arms start at just these points; move a lens
// and the line must move with it. Drawn after the face, the translucent white lets the eyes show
// through.
QString glasses(const QString &frame)
{
    return QString(
               R"svg(<g fill="#ffffff" fill-opacity=".25" stroke="%1" stroke-width="4.5"><circle cx="109" cy="117" r="16"/>
        <circle cx="147" cy="117" r="16"/></g>)svg")
               .arg(frame) +
           line(frame, 4.5, "M125 115Q128 112 131 115M93 114L82 111M163 114L174 111");
}

// The outline rises to y 46, 14 above the top of the head, and its lower edge leaves the forehead
// free. It has to follow head(), which would otherwise cover most of it.
QString shortHair(const QString &hair)
{
    return path(hair, "M78 116C68 66 96 46 130 46C166 46 188 68 178 116C174 98 168 90 158 84C134 94 106 92 "
                      "94 84C86 92 82 100 78 116Z");
}

// Ends at the same two points beside the ears as shortHair(), (78, 116) and (178, 116), so either
// fits the same head.
QString quiff(const QString &hair)
{
    return path(hair, "M78 116C70 84 76 62 98 56C112 36 168 34 180 62C186 82 182 100 178 116C176 100 170 92 "
                      "164 86C140 86 112 88 94 78C86 90 82 100 78 116Z");
}

// One solid shape with no opening for the face, so it goes before shoulders() and head(), which
// then cover its middle and its ends. fringe() adds the part that falls in front.
QString longHair(const QString &hair)
{
    return path(hair,
                "M66 120C58 30 198 30 190 120C190 150 194 176 202 200C176 218 80 218 54 200C62 176 66 150 66 120Z");
}

// The front part of the hair, drawn after head(). It goes with longHair() behind, or with a single
// oval above the head for hair that is tied up.
QString fringe(const QString &hair)
{
    return path(hair, "M78 118C72 66 96 48 128 48C160 48 184 66 178 118C174 98 164 84 146 74C132 88 100 90 "
                      "88 92C82 100 80 108 78 118Z");
}

// Eight circles run from one ear over the top to the other, and the last three close the gaps
// between them and the forehead. All have the same opaque colour, so they merge into one outline
// and their order doesn't matter.
QString curls(const QString &hair)
{
    QString all;
    const double spots[][3] = {{78, 104, 18}, {80, 80, 20},  {96, 60, 22},  {120, 50, 22},
                               {146, 52, 22}, {168, 66, 21}, {178, 88, 19}, {178, 108, 16},
                               {106, 72, 18}, {130, 68, 18}, {152, 74, 17}};
    // Each row is a centre and a radius; the radius is passed twice to make a circle of the
    // ellipse.
    for (const auto &[x, y, r] : spots)
        all += oval(hair, x, y, r, r);
    return all;
}

// Starts beside the ears and reaches y 174, 6 below the chin, so it must follow head(). Its upper
// edge runs above the mouth, which is why the mouth is drawn later.
QString beard(const QString &hair)
{
    return path(hair, "M80 118C80 152 98 174 128 174S176 152 176 118C172 132 162 136 152 134C138 130 118 130 "
                      "104 134C94 136 84 132 80 118Z");
}

QString scarf(const QString &cloth, const QString &shade) // covers the hair, and leaves the face open
{
    return path(cloth, "M128 42C74 42 62 88 66 132C68 170 56 192 40 214C70 246 186 246 216 214C200 192 188 "
                       "170 190 132C194 88 182 42 128 42Z") +
           line(shade, 5, "M84 168C96 196 150 206 196 198M70 196C100 222 150 226 186 218");
}

// The scarf is a solid shape, so the face is painted on top of it rather than seen through a hole.
// At 43 by 50 it is smaller than the oval in head(), and it has no ears or neck, so cloth frames
// it all round.
QString faceOnly(const QString &skin)
{
    return oval(skin, 128, 116, 43, 50);
}

// The outline has an arch for the face, open downwards, between x 84 and 172 and with its top near
// y 96. The call after head() therefore covers the top of the head and the outer part of the ears,
// while eyes and mouth stay free.
QString headCloth(const QString &cloth, const QString &shade) // drawn behind the head and once more before it
{
    return path(cloth, "M128 44C84 44 64 66 64 104C62 150 52 186 38 216C58 228 82 226 92 214C84 180 80 150 "
                       "84 122C90 88 166 88 172 122C176 150 172 180 164 214C174 226 198 228 218 216C204 186 "
                       "194 150 192 104C192 66 172 44 128 44Z") +
           line(shade, 3.5, "M72 128C72 160 66 190 58 212M184 128C184 160 190 190 198 212");
}

// The two arcs peak at about y 67 and 77.5. With widths of 8 and 6 this leaves some 3.5 of cloth
// visible between them. They must follow the last headCloth(), which would hide them.
QString cord()
{
    return line("#23232B", 8, "M76 82C92 62 164 62 180 82") + line("#23232B", 6, "M73 94C92 72 164 72 183 94");
}

// The crown rises to y 40, just above the 46 of shortHair(), so that it hides the hair below it.
// The brim is drawn second to cover the lower edge of the crown.
QString cap(const QString &cloth, const QString &shade)
{
    return path(cloth, "M76 96C74 56 100 40 128 40S182 56 180 96C150 84 106 84 76 96Z") +
           path(shade, "M70 98C96 78 160 78 200 100C204 108 196 112 188 108C156 94 104 92 78 104C70 108 66 "
                       "102 70 98Z");
}

// The order matters: the band hides the straight lower edge of the wool at y 92, and the ribs, in
// the colour of the wool, lie on the band. They are 19 apart with the middle one at x 128.
QString beanie(const QString &wool, const QString &shade)
{
    return path(wool, "M76 92C72 52 100 34 128 34S184 52 180 92Z") + oval(shade, 128, 32, 13, 13) +
           QString(R"svg(<rect x="70" y="78" width="116" height="24" rx="12" fill="%1"/>)svg").arg(shade) +
           line(wool, 3, "M90 84V96M109 84V96M128 84V96M147 84V96M166 84V96");
}

// Leaves the sides of the head bare, as no hair is drawn beneath it in the portrait that uses it.
QString roundCap(const QString &cloth, const QString &shade)
{
    return path(cloth, "M80 88C80 56 100 44 128 44S176 56 176 88C150 78 106 78 80 88Z") +
           line(shade, 4, "M84 80C108 70 148 70 172 80");
}

// The cups are centred at y 120, the height of the ears in head(). Both use %1, since one arg()
// fills every place with that number. It comes last, so the band lies over the hair.
QString headphones(const QString &color)
{
    return line(color, 10, "M74 116C66 34 190 34 182 116") +
           QString(
               R"svg(<rect x="62" y="100" width="22" height="40" rx="11" fill="%1"/><rect x="172" y="100" width="22" height="40" rx="11" fill="%1"/>)svg")
               .arg(color);
}

// The mouth starts at y 146, where the nose ends, so the two have to be moved together.
QString muzzle(const char *nose)
{
    return oval("#ffffff", 128, 146, 30, 22) + path(nose, "M118 134H138Q138 144 128 146Q118 144 118 134Z") +
           line("#2B2B33", 4, "M128 146V152M128 152Q118 162 110 154M128 152Q138 162 146 154");
}

// The spread is the distance from the middle to one eye, not from eye to eye: the default 24 puts
// them at x 104 and 152. The glints are 2.5 to the right of each centre, hence 130.5 instead of
// 128.
QString animalEyes(double spread = 24, double y = 118)
{
    return oval("#2B2B33", 128 - spread, y, 7.5, 9) + oval("#2B2B33", 128 + spread, y, 7.5, 9) +
           oval("#ffffff", 130.5 - spread, y - 3.5, 2.6, 2.6) + oval("#ffffff", 130.5 + spread, y - 3.5, 2.6, 2.6);
}

// Each entry is the inside of one SVG, without the outer tag, which main() adds. The place in the
// list becomes the file number, counted from 1: the cat is the nineteenth entry and so
// avatar_19.png. Add new ones at the end, or the files after them change their numbers.
QStringList portraits()
{
    const QString fair = "#FFDCC2", light = "#F6C9A4", warm = "#E0A677", brown = "#B97A4B", deep = "#8A5534";
    const QString black = "#2A2630", dark = "#4A3328", chestnut = "#7A4A2B", gold = "#E0A83E", red = "#C4562B",
                  grey = "#B9BDC8";
    // SVG paints in the order of the text, so each sum reads from back to front: ground, hair that
    // falls behind, shoulders, head, hair or hat, beard, brows, face, and glasses or headphones
    // last. Swapping two terms can hide one of them.
    return {
        ground("#8FD3FF", "#3E8EF0") + shoulders("#FFFFFF") + head(light) + shortHair(black) + brows(black) + face(),
        ground("#FFC2D4", "#F06292") + shoulders("#7E57C2") + scarf("#F8F4FF", "#DCD2F0") + faceOnly(fair) +
            brows(dark) + face(),
        ground("#B6F0C8", "#3DBE7B") + shoulders("#FFFFFF") + headCloth("#FFFFFF", "#DDE3EA") + head(warm) +
            headCloth("#FFFFFF", "#DDE3EA") + cord() + beard(black) + brows(black) + grin(),
        ground("#FFE3A3", "#F7A938") + longHair(chestnut) + shoulders("#26A69A") + head(fair) + fringe(chestnut) +
            brows(chestnut) + face(),
        ground("#D6C3FF", "#8E6BE8") + shoulders("#FFD54F") + head(deep) + curls(black) + brows(black) + face(),
        ground("#A8ECE6", "#21B3A6") + shoulders("#37474F") + head(light) + shortHair(dark) + beard(dark) +
            brows(dark) + grin() + glasses("#23232B"),
        ground("#FFCDB0", "#F4784A") + shoulders("#FFFFFF") + head(brown) + shortHair(black) +
            cap("#2F6FDE", "#2254B4") + brows(black) + face(),
        ground("#C9D6FF", "#5C7CFA") + shoulders("#455A94") + scarf("#FF8FA3", "#F06C86") + faceOnly(warm) +
            brows(black) + face() + glasses("#7A2E3F"),
        ground("#E4F5A8", "#97C93D") + oval(red, 128, 42, 24, 22) + shoulders("#5E35B1") + head(fair) + fringe(red) +
            brows(red) + face(),
        ground("#FFC9C2", "#EF5350") + shoulders("#263238") + head(warm) + quiff(black) + brows(black) + face() +
            headphones("#FFFFFF"),
        ground("#B5E3F7", "#2FA4D9") + shoulders("#FF7043") + head(fair) + shortHair(gold) +
            beanie("#37474F", "#FFCA28") + brows(gold) + face(),
        ground("#F3C6F7", "#BA55D3") + longHair(black) + shoulders("#FFFFFF") + head(brown) + fringe(black) +
            brows(black) + face() + headphones("#FFD54F"),
        ground("#FFE0B2", "#FB8C00") + shoulders("#FFFFFF") + head(brown) + roundCap("#FFFFFF", "#C9D2DC") +
            beard(grey) + brows(grey) + grin(),
        ground("#C8F2DD", "#26A67A") + shoulders("#00695C") + scarf("#FFD166", "#EDB63C") + faceOnly(deep) +
            brows(black) + face(),
        ground("#CFD8E6", "#6B83A6") + shoulders("#C62828") + head(light) + shortHair(grey) + brows(grey) + face() +
            glasses("#455A64"),
        ground("#FFD3E8", "#EC6BA8") + longHair(gold) + shoulders("#42A5F5") + head(light) + fringe(gold) +
            brows("#B7802A") + face(),
        ground("#B9C7FF", "#4456C7") + shoulders("#FFFFFF") + headCloth("#D9484B", "#FFFFFF") + head(light) +
            headCloth("#E45B5E", "#FFFFFF") + cord() + brows(black) + face(),
        ground("#D7F5B4", "#6DBB45") + shoulders("#EC407A") + head(deep) + curls(dark) + brows(black) + face() +
            glasses("#FFFFFF"),
        // A cat, a bear, a fox, a panda, a rabbit and an owl
        ground("#FFE7C2", "#F5A25D") + path("#5F6B7A", "M66 118L62 50L110 74ZM190 118L194 50L146 74Z") +
            path("#F7B7C5", "M74 96L72 66L96 78ZM182 96L184 66L160 78Z") + oval("#5F6B7A", 128, 132, 68, 62) +
            animalEyes() + muzzle("#F7B7C5") +
            line("#FFFFFF", 3, "M70 140L46 134M70 150L48 154M186 140L210 134M186 150L208 154"),
        ground("#C5ECFF", "#4FB3E8") + oval("#9C6B43", 76, 80, 24, 24) + oval("#9C6B43", 180, 80, 24, 24) +
            oval("#E8C39E", 76, 80, 12, 12) + oval("#E8C39E", 180, 80, 12, 12) + oval("#9C6B43", 128, 132, 70, 64) +
            animalEyes() + muzzle("#4A3328"),
        ground("#D3F3D0", "#5DBB63") + path("#F07B32", "M58 120L56 46L112 76ZM198 120L200 46L144 76Z") +
            path("#4A2C1C", "M66 88L64 60L88 74ZM190 88L192 60L168 74Z") +
            path("#F07B32", "M56 116C60 70 196 70 200 116C196 158 156 190 128 196C100 190 60 158 56 116Z") +
            path("#FFFFFF", "M58 128C82 128 108 140 128 158C148 140 174 128 198 128C190 164 154 190 128 "
                            "196C102 190 66 164 58 128Z") +
            animalEyes(30, 120) + oval("#2B2B33", 128, 160, 10, 8) + line("#2B2B33", 4, "M118 176Q128 184 138 176"),
        ground("#FFD0D9", "#F48FB1") + oval("#2B2B33", 74, 78, 24, 24) + oval("#2B2B33", 182, 78, 24, 24) +
            oval("#FFFFFF", 128, 132, 70, 64) +
            path("#2B2B33", "M84 112C96 92 120 102 116 124C112 144 84 146 80 130C79 122 80 118 84 112ZM172 "
                            "112C160 92 136 102 140 124C144 144 172 146 176 130C177 122 176 118 172 112Z") +
            oval("#FFFFFF", 102, 120, 7, 8) + oval("#FFFFFF", 154, 120, 7, 8) + oval("#2B2B33", 103, 121, 3.5, 4.5) +
            oval("#2B2B33", 153, 121, 3.5, 4.5) + path("#2B2B33", "M118 142H138Q138 151 128 153Q118 151 118 142Z") +
            line("#2B2B33", 4, "M128 153V158M128 158Q119 167 112 160M128 158Q137 167 144 160"),
        ground("#E0D4FF", "#9C7BEA") +
            path("#FFFFFF", "M92 96C64 60 66 14 88 14C110 14 116 56 112 90ZM164 96C192 60 190 14 168 14C146 "
                            "14 140 56 144 90Z") +
            path("#F9BBD0", "M96 84C80 60 78 30 90 30C102 30 106 58 104 82ZM160 84C176 60 178 30 166 30C154 "
                            "30 150 58 152 82Z") +
            oval("#FFFFFF", 128, 140, 62, 58) + animalEyes(22, 132) +
            path("#F48FB1", "M119 148H137Q137 156 128 158Q119 156 119 148Z") +
            line("#2B2B33", 4, "M128 158V163M128 163Q119 171 112 165M128 163Q137 171 144 165") +
            oval("#F48FB1", 90, 152, 9, 6, "fill-opacity=\".5\"") +
            oval("#F48FB1", 166, 152, 9, 6, "fill-opacity=\".5\""),
        ground("#BFD4F2", "#3D5A99") +
            path("#7B5B45", "M62 76C74 84 92 76 104 76H152C164 76 182 84 194 76C198 100 196 120 194 140C190 "
                            "184 160 206 128 206S66 184 62 140C60 120 58 100 62 76Z") +
            oval("#F6E3C5", 128, 172, 40, 30) + oval("#F6E3C5", 102, 120, 30, 30) + oval("#F6E3C5", 154, 120, 30, 30) +
            oval("#FFFFFF", 102, 120, 20, 20) + oval("#FFFFFF", 154, 120, 20, 20) + oval("#2B2B33", 104, 121, 10, 11) +
            oval("#2B2B33", 152, 121, 10, 11) + oval("#FFFFFF", 107, 117, 3.5, 3.5) +
            oval("#FFFFFF", 155, 117, 3.5, 3.5) + path("#F5A623", "M118 134H138L128 152Z") +
            line("#C9A57C", 4, "M108 170Q114 178 120 170M122 182Q128 190 134 182M136 170Q142 178 148 170"),
    };
}

} // namespace

int main(int argc, char *argv[])
{
    QGuiApplication program(argc, argv);
    // Without an argument the pictures go into the current folder. Saving doesn't create folders,
    // so the one named must exist.
    const QDir folder(program.arguments().value(1, "."));
    int number = 0;
    for (const QString &portrait : portraits()) {
        // A new QImage holds undefined pixels and this one isn't filled; the rect from ground()
        // covers them all.
        QImage picture(256, 256, QImage::Format_RGB32);
        QPainter painter(&picture);
        painter.setRenderHint(QPainter::Antialiasing);
        const QString svg =
            R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256">)svg" + portrait + "</svg>";
        // Without a target rectangle the view box fills the picture. Both are 256 wide and high,
        // so one SVG unit is one pixel; a larger picture would scale the drawing.
        QSvgRenderer(svg.toUtf8()).render(&painter);
        painter.end();
        picture.save(folder.filePath(QString("avatar_%1.png").arg(++number)));
    }
}
