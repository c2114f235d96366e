// A sprite with a glow around its shape. GlowColor has components from 0 to 255, GlowRange is how far the
// glow reaches in pixels, GlowExpand how strong it is.
uniform vec3 GlowColor;
uniform float GlowRange;
uniform float GlowExpand;
uniform vec2 pictureSize;

const int DIRECTIONS = 12;
const int RINGS = 3;

void main() {
    vec4 pixel = texture2D(picture, spot);
    float near = 0.0;
    for (int ring = 1; ring <= RINGS; ring++) {
        float reach = GlowRange * float(ring) / float(RINGS);
        for (int i = 0; i < DIRECTIONS; i++) {
            float angle = 6.2831853 * float(i) / float(DIRECTIONS);
            near += texture2D(picture, spot + vec2(cos(angle), sin(angle)) * reach / pictureSize).a;
        }
    }
    float glow = clamp(near * GlowExpand / float(DIRECTIONS * RINGS), 0.0, 1.0) * (1.0 - pixel.a);
    gl_FragColor = (pixel + vec4(GlowColor / 255.0, 1.0) * glow) * color;
}
