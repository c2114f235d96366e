// Leaves only what is at least as opaque as `threshold`; draws the shapes of masks.
uniform float threshold;

void main() {
    vec4 pixel = texture2D(picture, spot) * color;
    if (pixel.a < threshold) discard;
    gl_FragColor = pixel;
}
